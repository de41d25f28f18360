// The Style presets page.

export default {
  'How Dorvane writes in each kind of app. It picks the right one from whatever you are dictating into.':
    'كيف يكتب Dorvane في كل نوع من التطبيقات. يختار النمط المناسب بحسب التطبيق الذي تملي فيه.',
};

// What a video might really say in each template, in both languages.
import type { SlotValues } from '../../../src/shared/video/scenes/slots.ts';
import type { TemplateId } from '../../../src/shared/video/scenes/templates.ts';

const timed = (text: string): SlotValues[] =>
  text.split(' ').map((w, index) => ({ w, s: 0.1 + 0.35 * index, e: 0.4 + 0.35 * index }));

export const SAMPLE_CONTENT: Readonly<Record<'en' | 'ar', Readonly<Record<TemplateId, SlotValues>>>> = {
  en: {
    hook_headline: {
      kicker: 'Before you buy another app',
      headline: 'Your meetings already hold the answer',
      accent: 'answer',
    },
    hook_number: { value: 31, suffix: '%', label: 'of the week goes into finding things' },
    title_card: { title: 'The first hour decides', sub: 'What calm teams do before nine' },
    spotlight: {
      name: 'Mona Farid',
      tag: 'Head baker',
      strength: 'Turned one oven into forty mornings a month',
      proof: 'Sold out on 26 of 30 days in March',
      rank: 7,
    },
    stat: {
      value: 68,
      suffix: '%',
      label: 'of customers come back within a week',
      context: 'Up from 41% before the new counter',
    },
    figure: { value: 3 },
    stat_trio: {
      items: [
        { value: 4.8, label: 'average rating' },
        { value: 1260, label: 'orders a week' },
        { value: 97, suffix: '%', label: 'on time' },
      ],
    },
    chip_row: {
      headline: 'Four things in every box',
      chips: ['Sourdough', 'Date butter', 'Olives', 'A note'],
    },
    index_list: {
      title: 'How to start tomorrow',
      items: [
        { text: 'Write down the last order', icon: 'notebook-pen' },
        { text: 'Move the oven time', icon: 'clock' },
        { text: 'Tell the early customers', icon: 'message-circle' },
        { text: 'Count again on Friday', icon: 'calendar-check' },
      ],
    },
    compare_split: {
      a: { label: 'Small batches', points: ['Fresh every hour', 'Less thrown away', 'Calm mornings'] },
      b: { label: 'One big bake', points: ['Cold by noon', 'A full bin', 'Up at three'] },
      verdict: 'Bake less, more often',
    },
    ranking_ladder: {
      title: 'What people come for',
      rows: [
        { name: 'Sourdough', value: 412 },
        { name: 'Cheese manakish', value: 365 },
        { name: 'Date rolls', value: 248 },
        { name: 'Baguette', value: 190 },
        { name: 'Rye', value: 84 },
      ],
    },
    bar_chart: {
      title: 'Loaves sold by weekday',
      bars: [
        { label: 'Mon', value: 120 },
        { label: 'Tue', value: 135 },
        { label: 'Wed', value: 128 },
        { label: 'Thu', value: 190 },
        { label: 'Fri', value: 264 },
      ],
      highlight: 4,
    },
    paired_bars: {
      title: 'Recycled by district',
      names: ['2025', '2026'],
      unit: '%',
      rows: [
        { label: 'Northgate', first: 38, second: 47 },
        { label: 'Old Town', first: 41, second: 40 },
        { label: 'Riverside', first: 52, second: 55 },
        { label: 'Hillcrest', first: 29, second: 41 },
      ],
    },
    line_chart: {
      title: 'Orders since the new counter',
      unit: 'K',
      points: [3.1, 3.4, 3.2, 4.1, 4.8, 4.6, 5.9, 7.2],
      x_labels: ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug'],
    },
    process_steps: {
      title: 'From dough to door',
      steps: [
        { label: 'Mix at six', icon: 'wheat' },
        { label: 'Rest an hour', icon: 'hourglass' },
        { label: 'Bake hot', icon: 'flame' },
        { label: 'Deliver warm', icon: 'bike' },
      ],
    },
    hub_spokes: { center: 'One good loaf', spokes: ['Flour', 'Water', 'Salt', 'Time', 'Heat'] },
    grid_wall: {
      title: 'Where it is on the table',
      tiles: [
        'Zamalek',
        'Maadi',
        'Heliopolis',
        'Dokki',
        'Garden City',
        'Nasr City',
        'Giza',
        'Shubra',
        'Rehab',
      ].map((name, index) => ({ name, note: `${12 + 7 * index} tables` })),
    },
    timeline: {
      title: 'Ten years of one oven',
      events: [
        { when: '2016', label: 'A stall at the market' },
        { when: '2019', label: 'The first shop' },
        { when: '2022', label: 'Deliveries by bike' },
        { when: '2026', label: 'Forty bakers' },
      ],
    },
    problem_stack: {
      items: ['Bread gone by ten', 'Nobody knows why', 'Customers walk away'],
      fix: 'Bake every hour',
    },
    quote: {
      text: 'We stopped guessing on the day we started writing down who came too late.',
      author: 'Mona Farid, head baker',
    },
    insight: {
      kicker: 'What the numbers say',
      statement: 'People do not want more bread, they want it warm',
      accent: 'warm',
    },
    cta_outro: {
      line: 'Taste the difference tomorrow',
      button: 'Order a box',
      handle: '@ninetylayers',
      sources: 'Source: our own till, January to August 2026',
    },
    bullets: {
      title: 'What we agreed on Thursday',
      points: [
        'A second bake at eleven, for a month',
        'Every missed order is written on the board',
        'Mona decides on the new oven by the first of May',
      ],
    },
    image_focus: { image: 'photo', kicker: 'At six in the morning', caption: 'The first tray of the day' },
    clip: { video: 'film', from: 1, to: 4, caption: 'Watch it rise' },
    product_hero: {
      name: 'Morning Box',
      tagline: 'Warm bread at your door before seven',
      features: ['Baked at five', 'No plastic', 'Cancel any day'],
      image: 'photo',
    },
    lower_third: { name: 'Mona Farid', title: 'Head baker, Ninety Layers' },
    caption: { words: timed('So we wrote down every customer who came too late') },
    title_overlay: {
      kicker: 'Chapter two',
      title: 'The oven that never sleeps',
      accent: 'never',
    },
    stat_callout: { value: 1260, label: 'orders every week' },
    callout: { x: 0.62, y: 0.55, w: 0.2, h: 0.14, label: 'The second oven' },
    progress_bar: {
      chapters: [
        { label: 'The problem', at: 0 },
        { label: 'The oven', at: 0.4 },
        { label: 'The result', at: 0.75 },
      ],
    },
    end_card: { line: 'See you at the counter', button: 'Find the shop', handle: '@ninetylayers' },
    logo: { image: 'photo' },
  },
  ar: {
    hook_headline: {
      kicker: 'قبل أن تشتري تطبيقًا آخر',
      headline: 'اجتماعاتك فيها الجواب بالفعل',
      accent: 'الجواب',
    },
    hook_number: { value: 31, suffix: '%', label: 'من الأسبوع يضيع في البحث عن الأشياء' },
    title_card: { title: 'الساعة الأولى تحسم اليوم', sub: 'ما يفعله الفريق الهادئ قبل التاسعة' },
    spotlight: {
      name: 'منى فريد',
      tag: 'كبيرة الخبازين',
      strength: 'حوّلت فرنًا واحدًا إلى أربعين صباحًا في الشهر',
      proof: 'نفد الخبز في ٢٦ يومًا من ٣٠ في مارس',
      rank: 7,
    },
    stat: {
      value: 68,
      suffix: '%',
      label: 'من الزبائن يعودون خلال أسبوع',
      context: 'بعد أن كانوا ٤١٪ قبل المنضدة الجديدة',
    },
    figure: { value: 3 },
    stat_trio: {
      items: [
        { value: 4.8, label: 'متوسط التقييم' },
        { value: 1260, label: 'طلبًا في الأسبوع' },
        { value: 97, suffix: '%', label: 'في الموعد' },
      ],
    },
    chip_row: {
      headline: 'أربعة أشياء في كل صندوق',
      chips: ['خبز بلدي', 'زبدة بالتمر', 'زيتون', 'رسالة'],
    },
    index_list: {
      title: 'كيف تبدأ غدًا',
      items: [
        { text: 'اكتب آخر طلب في اليوم', icon: 'notebook-pen' },
        { text: 'غيّر موعد الفرن', icon: 'clock' },
        { text: 'أخبر زبائن الصباح', icon: 'message-circle' },
        { text: 'احسب من جديد يوم الجمعة', icon: 'calendar-check' },
      ],
    },
    compare_split: {
      a: { label: 'دفعات صغيرة', points: ['طازج كل ساعة', 'هدر أقل', 'صباح هادئ'] },
      b: { label: 'دفعة واحدة', points: ['بارد عند الظهر', 'سلة ممتلئة', 'استيقاظ في الثالثة'] },
      verdict: 'اخبز أقل، ومرات أكثر',
    },
    ranking_ladder: {
      title: 'ما يأتي الناس من أجله',
      rows: [
        { name: 'الخبز البلدي', value: 412 },
        { name: 'مناقيش بالجبن', value: 365 },
        { name: 'لفائف التمر', value: 248 },
        { name: 'باغيت', value: 190 },
        { name: 'خبز الشوفان', value: 84 },
      ],
    },
    bar_chart: {
      title: 'الأرغفة المبيعة كل يوم',
      bars: [
        { label: 'الاثنين', value: 120 },
        { label: 'الثلاثاء', value: 135 },
        { label: 'الأربعاء', value: 128 },
        { label: 'الخميس', value: 190 },
        { label: 'الجمعة', value: 264 },
      ],
      highlight: 4,
    },
    paired_bars: {
      title: 'التدوير في كل حي',
      names: ['٢٠٢٥', '٢٠٢٦'],
      unit: '٪',
      rows: [
        { label: 'البوابة', first: 38, second: 47 },
        { label: 'البلدة القديمة', first: 41, second: 40 },
        { label: 'الضفة', first: 52, second: 55 },
      ],
    },
    line_chart: {
      title: 'الطلبات منذ المنضدة الجديدة',
      unit: 'ألف',
      points: [3.1, 3.4, 3.2, 4.1, 4.8, 4.6, 5.9, 7.2],
      x_labels: ['يناير', 'فبراير', 'مارس', 'أبريل', 'مايو', 'يونيو', 'يوليو', 'أغسطس'],
    },
    process_steps: {
      title: 'من العجين إلى الباب',
      steps: [
        { label: 'نعجن في السادسة', icon: 'wheat' },
        { label: 'نتركه ساعة', icon: 'hourglass' },
        { label: 'نخبزه ساخنًا', icon: 'flame' },
        { label: 'نوصله دافئًا', icon: 'bike' },
      ],
    },
    hub_spokes: { center: 'رغيف جيد', spokes: ['دقيق', 'ماء', 'ملح', 'وقت', 'حرارة'] },
    grid_wall: {
      title: 'أين تجده على المائدة',
      tiles: [
        'الزمالك',
        'المعادي',
        'مصر الجديدة',
        'الدقي',
        'جاردن سيتي',
        'مدينة نصر',
        'الجيزة',
        'شبرا',
        'الرحاب',
      ].map((name, index) => ({ name, note: `${12 + 7 * index} مائدة` })),
    },
    timeline: {
      title: 'عشر سنوات من فرن واحد',
      events: [
        { when: '2016', label: 'كشك في السوق' },
        { when: '2019', label: 'المتجر الأول' },
        { when: '2022', label: 'التوصيل بالدراجات' },
        { when: '2026', label: 'أربعون خبازًا' },
      ],
    },
    problem_stack: {
      items: ['ينفد الخبز في العاشرة', 'لا أحد يعرف السبب', 'يرحل الزبائن'],
      fix: 'نخبز كل ساعة',
    },
    quote: {
      text: 'توقفنا عن التخمين يوم بدأنا نكتب من جاء متأخرًا ولم يجد شيئًا.',
      author: 'منى فريد، كبيرة الخبازين',
    },
    insight: {
      kicker: 'ما تقوله الأرقام',
      statement: 'الناس لا يريدون خبزًا أكثر، بل يريدونه دافئًا',
      accent: 'دافئًا',
    },
    cta_outro: {
      line: 'تذوّق الفرق غدًا',
      button: 'اطلب صندوقًا',
      handle: '@ninetylayers',
      sources: 'المصدر: سجل المبيعات من يناير إلى أغسطس ٢٠٢٦',
    },
    bullets: {
      title: 'ما اتفقنا عليه يوم الخميس',
      points: [
        'خبزة ثانية في الحادية عشرة لمدة شهر',
        'كل طلب لم نلحقه يُكتب على اللوح',
        'منى تقرر شراء الفرن الجديد قبل أول مايو',
      ],
    },
    image_focus: { image: 'photo', kicker: 'في السادسة صباحًا', caption: 'أول صينية في اليوم' },
    clip: { video: 'film', from: 1, to: 4, caption: 'شاهده وهو ينتفخ' },
    product_hero: {
      name: 'صندوق الصباح',
      tagline: 'خبز دافئ عند بابك قبل السابعة',
      features: ['يُخبز في الخامسة', 'بلا بلاستيك', 'ألغِ متى شئت'],
      image: 'photo',
    },
    lower_third: { name: 'منى فريد', title: 'كبيرة الخبازين في تسعين طبقة' },
    caption: { words: timed('لذلك كتبنا اسم كل زبون جاء متأخرًا ولم يجد خبزًا') },
    title_overlay: { kicker: 'الفصل الثاني', title: 'الفرن الذي لا ينام أبدًا', accent: 'ينام' },
    stat_callout: { value: 1260, label: 'طلبًا كل أسبوع' },
    callout: { x: 0.62, y: 0.55, w: 0.2, h: 0.14, label: 'الفرن الثاني' },
    progress_bar: {
      chapters: [
        { label: 'المشكلة', at: 0 },
        { label: 'الفرن', at: 0.4 },
        { label: 'النتيجة', at: 0.75 },
      ],
    },
    end_card: { line: 'نراك عند المنضدة', button: 'اعرف مكاننا', handle: '@ninetylayers' },
    logo: { image: 'photo' },
  },
};

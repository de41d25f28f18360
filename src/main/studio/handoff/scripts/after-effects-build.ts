// What the script for After Effects does with its record `job`. The language is that of 1999: it has no JSON, and no
// functions on lists.

export const AFTER_EFFECTS_BUILD = String.raw`  var receipt = { ok: false, steps: [] };

  function quoted(text) {
    var escaped = '';
    for (var at = 0; at < text.length; at++) {
      var mark = text.charAt(at);
      var code = text.charCodeAt(at);
      if (mark === '"' || mark === '\\') escaped += '\\' + mark;
      else if (code < 32) escaped += '\\u' + ('000' + code.toString(16)).slice(-4);
      else escaped += mark;
    }
    return '"' + escaped + '"';
  }

  function encode(value) {
    if (value === null || value === undefined) return 'null';
    if (typeof value === 'number') return isFinite(value) ? String(value) : 'null';
    if (typeof value === 'boolean') return String(value);
    if (typeof value === 'string') return quoted(value);
    var parts = [];
    if (value instanceof Array) {
      for (var at = 0; at < value.length; at++) parts.push(encode(value[at]));
      return '[' + parts.join(',') + ']';
    }
    for (var key in value) {
      if (value.hasOwnProperty(key)) parts.push(quoted(key) + ':' + encode(value[key]));
    }
    return '{' + parts.join(',') + '}';
  }

  function record(name, ok, detail) {
    receipt.steps.push({ name: name, ok: ok, detail: detail ? String(detail) : '' });
  }

  function reasonOf(error) {
    return error && error.message ? error.message : String(error);
  }

  function writeReceipt() {
    try {
      var file = new File(job.resultPath);
      file.encoding = 'UTF-8';
      file.open('w');
      file.write(encode(receipt));
      file.close();
    } catch (error) {
      // Scripts may be kept from writing files. Dorvane then looks for the project.
    }
  }

  var imported = {};

  function footageOf(project, path, isSequence) {
    var key = path + (isSequence ? '#seq' : '');
    if (imported.hasOwnProperty(key)) return imported[key];
    var options = new ImportOptions(new File(path));
    if (isSequence) options.sequence = true;
    var item = project.importFile(options);
    if (isSequence) item.mainSource.conformFrameRate = job.fps;
    imported[key] = item;
    return item;
  }

  function transform(layer, name, value) {
    layer.property('Transform').property(name).setValue(value);
  }

  /** Does a piece of work for each entry. One that fails is not counted. */
  function countDone(entries, work) {
    var done = 0;
    for (var at = 0; at < entries.length; at++) {
      try {
        work(entries[at], at);
        done++;
      } catch (error) {
        // The step tells how many are missing.
      }
    }
    return done;
  }

  function addPieces(project, comp) {
    var placed = countDone(job.clips, function (clip) {
      var layer = comp.layers.add(footageOf(project, clip.path, false));
      layer.startTime = clip.recIn / job.fps - clip.inSec;
      layer.inPoint = clip.recIn / job.fps;
      layer.outPoint = (clip.recIn + clip.frames) / job.fps;
      transform(layer, 'Scale', [clip.scale, clip.scale]);
      transform(layer, 'Position', [job.width / 2 + clip.dx, job.height / 2 + clip.dy]);
    });
    record('pieces', placed === job.clips.length, placed + ' of ' + job.clips.length);
  }

  function addMusic(project, comp) {
    if (!job.music) return;
    try {
      var layer = comp.layers.add(footageOf(project, job.music.path, false));
      layer.startTime = job.music.recIn / job.fps;
      layer.outPoint = (job.music.recIn + job.music.frames) / job.fps;
      layer.property('Audio').property('Audio Levels').setValue([job.music.gainDb, job.music.gainDb]);
      layer.moveToEnd();
      record('music', true, job.music.gainDb + ' dB');
    } catch (error) {
      record('music', false, reasonOf(error));
    }
  }

  function addOverlays(project, comp) {
    if (job.overlays.length === 0) return;
    var placed = countDone(job.overlays, function (overlay) {
      var layer = comp.layers.add(footageOf(project, overlay.first, true));
      layer.startTime = overlay.recIn / job.fps;
      layer.outPoint = (overlay.recIn + overlay.frames) / job.fps;
    });
    record('overlays', placed === job.overlays.length, placed + ' of ' + job.overlays.length);
  }

  function addCaptions(comp) {
    if (job.captions.length === 0) return;
    var size = Math.round(Math.min(job.width, job.height) * 0.06);
    var made = countDone(job.captions, function (caption, at) {
      var layer = comp.layers.addText(caption.text);
      var source = layer.property('Source Text');
      var text = source.value;
      text.fontSize = size;
      text.fillColor = [1, 1, 1];
      text.applyStroke = true;
      text.strokeColor = [0, 0, 0];
      text.strokeWidth = Math.max(2, Math.round(size / 10));
      text.strokeOverFill = false;
      text.justification = ParagraphJustification.CENTER_JUSTIFY;
      source.setValue(text);
      transform(layer, 'Position', [job.width / 2, job.height * 0.8]);
      layer.inPoint = caption.s;
      layer.outPoint = caption.e;
      layer.name = 'Caption ' + (at + 1);
    });
    record('captions', made === job.captions.length, made + ' caption layers');
  }

  function save(project) {
    try {
      project.save(new File(job.aepPath));
      record('save', true, job.aepPath);
    } catch (error) {
      record('save', false, reasonOf(error));
    }
  }

  function render(project, comp) {
    if (!job.render) return;
    try {
      var output = project.renderQueue.items.add(comp).outputModule(1);
      var template = '';
      for (var at = 0; at < output.templates.length && !template; at++) {
        if (output.templates[at].indexOf('H.264') === 0) template = output.templates[at];
      }
      if (template) output.applyTemplate(template);
      output.file = new File(job.render.path);
      project.renderQueue.render();
      record('render', true, (template || 'default output module') + ' -> ' + job.render.path);
    } catch (error) {
      record('render', false, reasonOf(error));
    }
  }

  function build() {
    var project = app.project || app.newProject();
    var seconds = Math.max(job.totalFrames, 1) / job.fps;
    var comp = project.items.addComp(job.name, job.width, job.height, 1, seconds, job.fps);
    record('composition', true, job.width + 'x' + job.height + ' @ ' + job.fps);
    addPieces(project, comp);
    addMusic(project, comp);
    addOverlays(project, comp);
    addCaptions(comp);
    save(project);
    render(project, comp);
  }

  app.beginUndoGroup('Dorvane edit');
  try {
    build();
  } catch (error) {
    record('build', false, reasonOf(error));
  }
  app.endUndoGroup();
  receipt.ok = true;
  for (var at = 0; at < receipt.steps.length; at++) {
    if (!receipt.steps[at].ok) receipt.ok = false;
  }
  writeReceipt();
`;

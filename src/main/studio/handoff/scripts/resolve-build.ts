// What the script for DaVinci Resolve does with its table `job`. It uses only calls that both editions have.

export const RESOLVE_BUILD = String.raw`
local receipt = { ok = false, steps = {} }

-- Routines

local function count(list)
  local entries = 0
  if type(list) == 'table' then
    for _ in pairs(list) do entries = entries + 1 end
  end
  return entries
end

local function first(list)
  if type(list) ~= 'table' then return nil end
  if list[1] ~= nil then return list[1] end
  local _, entry = next(list)
  return entry
end

local function quoted(text)
  local escaped = text:gsub('[%c"\\]', function(mark)
    if mark == '"' or mark == '\\' then return '\\' .. mark end
    return string.format('\\u%04x', mark:byte())
  end)
  return '"' .. escaped .. '"'
end

local function encode(value)
  local kind = type(value)
  if kind == 'nil' then return 'null' end
  if kind == 'boolean' then return tostring(value) end
  if kind == 'number' then
    -- JSON has neither infinity nor "not a number".
    if value ~= value or value == math.huge or value == -math.huge then return 'null' end
    return tostring(value)
  end
  if kind ~= 'table' then return quoted(tostring(value)) end
  local parts = {}
  if value[1] ~= nil or next(value) == nil then
    for _, entry in ipairs(value) do parts[#parts + 1] = encode(entry) end
    return '[' .. table.concat(parts, ',') .. ']'
  end
  for key, entry in pairs(value) do
    parts[#parts + 1] = quoted(tostring(key)) .. ':' .. encode(entry)
  end
  return '{' .. table.concat(parts, ',') .. '}'
end

local function writeReceipt()
  local file = io.open(job.resultPath, 'w')
  if not file then return end
  file:write(encode(receipt))
  file:close()
end

local function record(name, ok, detail)
  receipt.steps[#receipt.steps + 1] = { name = name, ok = ok and true or false, detail = detail }
  print('[dorvane] ' .. name .. ': ' .. (ok and 'ok' or 'FAILED') .. (detail and ' - ' .. detail or ''))
end

-- Nil when the method is missing or fails.
local function call(object, method, ...)
  local ok, answer = pcall(function(...) return object[method](object, ...) end, ...)
  if ok then return answer end
  return nil
end

local function normal(path)
  return (tostring(path):gsub('/', '\\'):lower())
end

local function pause(seconds)
  if pcall(function() bmd.wait(seconds) end) then return end
  local ends = os.clock() + seconds
  while os.clock() < ends do end
end

-- Steps

local function connect()
  local ways = {
    function() return resolve end,
    function() return Resolve() end,
    function() return bmd.scriptapp('Resolve') end,
  }
  for _, way in ipairs(ways) do
    local ok, found = pcall(way)
    if ok and found then
      receipt.product = call(found, 'GetProductName')
      receipt.version = call(found, 'GetVersionString')
      record('connect', true, (receipt.product or 'DaVinci Resolve') .. ' ' .. (receipt.version or ''))
      return found
    end
  end
  record('connect', false, 'Resolve did not answer: it is not running, or external scripting is off')
  return nil
end

-- Only a new project still takes a frame rate and a size.
local function openProject(manager)
  for try = 1, 30 do
    local name = job.project .. (try > 1 and ' ' .. try or '')
    local project = call(manager, 'CreateProject', name)
    if project then
      receipt.project = name
      record('project', true, name)
      return project
    end
  end
  local project = call(manager, 'GetCurrentProject')
  record('project', project, 'could not create a project; using the open one')
  return project
end

local function applySettings(project)
  local settings = {
    { 'timelineResolutionWidth', tostring(job.width) },
    { 'timelineResolutionHeight', tostring(job.height) },
    { 'timelineFrameRate', tostring(job.fps) },
    { 'timelinePlaybackFrameRate', tostring(job.fps) },
    { 'timelineInputResMismatchBehavior', job.reframe == 'fit' and 'scaleToFit' or 'scaleToCrop' },
  }
  local accepted = true
  for _, setting in ipairs(settings) do
    if not call(project, 'SetSetting', setting[1], setting[2]) then accepted = false end
  end
  record('settings', accepted, job.width .. 'x' .. job.height .. ' @ ' .. job.fps .. ' fps, ' .. job.reframe)
end

-- A timeline that lacks pieces, or has more, was misread.
local function importTimeline(pool)
  local files = {}
  if job.fcpxml then files[#files + 1] = job.fcpxml end
  if job.xml then files[#files + 1] = job.xml end
  for _, path in ipairs(files) do
    local options = { timelineName = job.name, importSourceClips = true }
    local timeline = call(pool, 'ImportTimelineFromFile', path, options)
    if timeline then
      if count(call(timeline, 'GetItemListInTrack', 'video', 1)) == #job.clips then
        record('timeline', true, 'imported ' .. path)
        return timeline, path
      end
      call(pool, 'DeleteTimelines', { timeline })
    end
  end
  return nil
end

local function importSources(pool)
  local paths, seen = {}, {}
  for _, clip in ipairs(job.clips) do
    if not seen[normal(clip.path)] then
      seen[normal(clip.path)] = true
      paths[#paths + 1] = clip.path
    end
  end
  local items = {}
  for _, item in pairs(call(pool, 'ImportMedia', paths) or {}) do
    items[normal(call(item, 'GetClipProperty', 'File Path'))] = item
  end
  return items
end

local function frameAt(ms, rate)
  return math.floor(ms * rate / 1000 + 0.5)
end

local function buildTimeline(project, pool)
  local items = importSources(pool)
  local timeline = call(pool, 'CreateEmptyTimeline', job.name)
  if not timeline then
    record('timeline', false, 'CreateEmptyTimeline failed')
    return nil
  end
  call(project, 'SetCurrentTimeline', timeline)
  local start = call(timeline, 'GetStartFrame') or 0
  local placed = 0
  for _, clip in ipairs(job.clips) do
    local item = items[normal(clip.path)]
    if item then
      local rate = tonumber(call(item, 'GetClipProperty', 'FPS')) or job.fps
      local entry = {
        mediaPoolItem = item,
        startFrame = frameAt(clip.inMs, rate),
        endFrame = frameAt(clip.outMs, rate) - 1,
        recordFrame = start + clip.recIn,
        trackIndex = 1,
      }
      if count(call(pool, 'AppendToTimeline', { entry })) > 0 then placed = placed + 1 end
    end
  end
  local detail = 'placed ' .. placed .. ' of ' .. #job.clips .. ' pieces clip by clip'
  record('timeline', placed == #job.clips, detail)
  return timeline, 'clips'
end

local function moveToFocus(timeline)
  local items = call(timeline, 'GetItemListInTrack', 'video', 1) or {}
  local moved = 0
  for index, clip in ipairs(job.clips) do
    local item = items[index]
    if item and (clip.pan ~= 0 or clip.tilt ~= 0 or clip.zoom ~= 1) then
      local accepted = true
      local function set(name, value)
        if not call(item, 'SetProperty', name, value) then accepted = false end
      end
      if clip.pan ~= 0 then set('Pan', clip.pan) end
      if clip.tilt ~= 0 then set('Tilt', clip.tilt) end
      if clip.zoom ~= 1 then
        set('ZoomX', clip.zoom)
        set('ZoomY', clip.zoom)
      end
      if accepted then moved = moved + 1 end
    end
  end
  if moved > 0 then record('reframe', true, moved .. ' pieces moved to their focus point') end
end

-- Ends early when the timeline takes no more tracks.
local function ensureTracks(timeline, kind, wanted, ...)
  while (call(timeline, 'GetTrackCount', kind) or 0) < wanted do
    if not call(timeline, 'AddTrack', kind, ...) then return end
  end
end

local function layOverlays(timeline, pool, start)
  if #job.overlays == 0 then return end
  local placed = 0
  for _, overlay in ipairs(job.overlays) do
    ensureTracks(timeline, 'video', overlay.track)
    local pictures = {
      FilePath = overlay.pattern,
      StartIndex = overlay.first,
      EndIndex = overlay.first + overlay.count - 1,
    }
    local item = first(call(pool, 'ImportMedia', { pictures }))
    local entry = {
      mediaPoolItem = item,
      startFrame = 0,
      endFrame = overlay.frames - 1,
      recordFrame = start + overlay.recIn,
      trackIndex = overlay.track,
      mediaType = 1,
    }
    if item and count(call(pool, 'AppendToTimeline', { entry })) > 0 then placed = placed + 1 end
  end
  record('overlays', placed == #job.overlays, placed .. ' of ' .. #job.overlays .. ' on V2+')
end

local function layMusic(timeline, pool, start)
  if not job.music then return end
  local tracks = call(timeline, 'GetTrackCount', 'audio') or 0
  if tracks >= 2 and count(call(timeline, 'GetItemListInTrack', 'audio', 2)) > 0 then
    record('music', true, 'came in with the timeline')
    return
  end
  ensureTracks(timeline, 'audio', 2, 'stereo')
  local item = first(call(pool, 'ImportMedia', { job.music.path }))
  local placed
  if item then
    local entry = {
      mediaPoolItem = item,
      startFrame = 0,
      endFrame = job.music.frames - 1,
      recordFrame = start + job.music.recIn,
      trackIndex = 2,
      mediaType = 2,
    }
    placed = first(call(pool, 'AppendToTimeline', { entry }))
  end
  if placed then call(placed, 'SetProperty', 'Volume', job.music.gainDb) end
  record('music', placed, 'A2 at ' .. job.music.gainDb .. ' dB')
end

local function layCaptions(timeline, pool, start)
  if not job.srt then return end
  local item = first(call(pool, 'ImportMedia', { job.srt }))
  if item then
    ensureTracks(timeline, 'subtitle', 1)
    local entry = { mediaPoolItem = item, startFrame = 0, recordFrame = start, trackIndex = 1 }
    call(pool, 'AppendToTimeline', { entry })
  end
  receipt.captions = count(call(timeline, 'GetItemListInTrack', 'subtitle', 1))
  record('captions', receipt.captions > 0, receipt.captions .. ' caption cues on the subtitle track')
end

local function renderVideo(project)
  if not job.render then return end
  local isMp4 = call(project, 'SetCurrentRenderFormatAndCodec', 'mp4', 'H264')
  local settings = {
    SelectAllFrames = true,
    TargetDir = job.render.dir,
    CustomName = job.render.name,
    ExportVideo = true,
    ExportAudio = true,
  }
  if job.render.burnCaptions then
    settings.ExportSubtitle = true
    settings.SubtitleFormat = 'BurnIn'
  end
  call(project, 'SetRenderSettings', settings)
  local id = call(project, 'AddRenderJob')
  if not id or id == '' then
    record('render', false, 'AddRenderJob failed' .. (isMp4 and '' or ' (H.264 MP4 not available)'))
    return
  end
  call(project, 'StartRendering', id)
  for _ = 1, 7200 do
    if not call(project, 'IsRenderingInProgress') then break end
    pause(1)
  end
  local status = call(project, 'GetRenderJobStatus', id) or {}
  receipt.render = status
  local progress = tostring(status.CompletionPercentage or 0) .. '%'
  record('render', status.JobStatus == 'Complete', tostring(status.JobStatus or '?') .. ' ' .. progress)
end

-- A step that breaks off is a failed one, and the others go on.
local function attempt(name, step, ...)
  local ok, message = pcall(step, ...)
  if not ok then record(name, false, tostring(message)) end
end

local function build()
  local app = connect()
  if not app then return false end
  local manager = call(app, 'GetProjectManager')
  local project = openProject(manager)
  if not project then return false end
  applySettings(project)

  local pool = call(project, 'GetMediaPool')
  local timeline, route = importTimeline(pool)
  if not timeline then timeline, route = buildTimeline(project, pool) end
  if not timeline then return false end
  call(project, 'SetCurrentTimeline', timeline)
  local start = call(timeline, 'GetStartFrame') or 0
  receipt.timeline = call(timeline, 'GetName')
  receipt.route = route

  attempt('reframe', moveToFocus, timeline)
  attempt('overlays', layOverlays, timeline, pool, start)
  attempt('music', layMusic, timeline, pool, start)
  attempt('captions', layCaptions, timeline, pool, start)
  call(manager, 'SaveProject')
  attempt('render', renderVideo, project)
  return true
end

local finished, whole = pcall(build)
if not finished then record('timeline', false, tostring(whole)) end
receipt.ok = finished and whole
for _, step in ipairs(receipt.steps) do
  if not step.ok and step.name ~= 'settings' and step.name ~= 'reframe' then receipt.ok = false end
end
writeReceipt()
`;

-- Plays DaVinci Resolve for the script that builds an edit: it has the calls that the script may use, and no others.
--
--   luajit stand-in-resolve.lua SCRIPT [FAULT...]
--
-- Afterwards it prints each item of the timeline, and every call that Resolve does not have.
local faults = {}
for index = 2, #arg do faults[arg[index]] = true end

local function object(methods)
  return setmetatable({}, {
    __index = function(_, name)
      if not methods[name] then print('NO SUCH CALL ' .. tostring(name)) end
      return methods[name]
    end,
  })
end

local details = {}

local function mediaItem(path, first)
  local item = object({
    GetClipProperty = function(_, name)
      if name == 'File Path' then return path end
      if name == 'FPS' then return 25 end
    end,
  })
  details[item] = { path = path, first = first }
  return item
end

local function newTimeline(name)
  local tracks = { video = { {} }, audio = { {} }, subtitle = {} }
  local timeline = object({
    GetName = function() return name end,
    GetStartFrame = function() return 108000 end,
    GetTrackCount = function(_, kind) return #tracks[kind] end,
    AddTrack = function(_, kind)
      if faults['no-more-tracks'] then return false end
      table.insert(tracks[kind], {})
      return true
    end,
    GetItemListInTrack = function(_, kind, index) return tracks[kind][index] end,
  })
  details[timeline] = tracks
  return timeline
end

local function timelineItem(facts)
  local item
  item = object({
    SetProperty = function(_, property, value)
      if faults['no-properties'] then return false end
      facts[property] = value
      return true
    end,
  })
  details[item] = facts
  return item
end

local current

local pool = object({
  ImportTimelineFromFile = function(_, path, options)
    assert(options.importSourceClips)
    local kind = path:match('%.(%w+)$')
    if faults['no-' .. kind] then return nil end
    local file = assert(io.open(path))
    local text = file:read('*a')
    file:close()
    local timeline = newTimeline(options.timelineName)
    local mark = kind == 'xml' and '<clipitem id="clipitem%-v' or '<asset%-clip ref="%w+" offset='
    for _ in text:gmatch(mark) do
      table.insert(details[timeline].video[1], timelineItem({ path = path }))
    end
    if faults['misreads-' .. kind] then table.remove(details[timeline].video[1]) end
    if text:find('audioRole="music"', 1, true) then details[timeline].audio[2] = { timelineItem({ path = path }) } end
    return timeline
  end,
  DeleteTimelines = function(_, timelines)
    print('deleted ' .. #timelines)
    return true
  end,
  CreateEmptyTimeline = function(_, name)
    if faults['no-empty-timeline'] then return nil end
    return newTimeline(name)
  end,
  ImportMedia = function(_, media)
    if faults['no-media'] then return nil end
    if faults['media-breaks'] then error('Resolve lost its media pool') end
    local items = {}
    for _, entry in ipairs(media) do
      local path = type(entry) == 'table' and entry.FilePath or entry
      table.insert(items, mediaItem(path, type(entry) == 'table' and entry.StartIndex))
    end
    return items
  end,
  AppendToTimeline = function(_, entries)
    local placed = {}
    for _, entry in ipairs(entries) do
      local path = details[entry.mediaPoolItem].path
      local kind = path:match('%.srt$') and 'subtitle' or entry.mediaType == 2 and 'audio' or 'video'
      local track = details[current][kind][entry.trackIndex]
      if not track then return {} end
      local item = timelineItem({ path = path, from = entry.startFrame, to = entry.endFrame, at = entry.recordFrame })
      table.insert(track, item)
      table.insert(placed, item)
    end
    return placed
  end,
})

local rendering = 3

local project = object({
  SetSetting = function() return not faults['no-settings'] end,
  GetMediaPool = function() return pool end,
  SetCurrentTimeline = function(_, timeline)
    current = timeline
    return true
  end,
  SetCurrentRenderFormatAndCodec = function() return not faults['no-mp4'] end,
  SetRenderSettings = function(_, settings)
    print('render to ' .. settings.TargetDir .. ' as ' .. settings.CustomName .. ', ' .. (settings.SubtitleFormat or 'clean'))
    return true
  end,
  AddRenderJob = function() return not faults['no-mp4'] and 'job-1' or nil end,
  StartRendering = function(_, id) return id == 'job-1' end,
  IsRenderingInProgress = function()
    rendering = rendering - 1
    return rendering > 0
  end,
  GetRenderJobStatus = function() return { JobStatus = 'Complete', CompletionPercentage = 100 } end,
})

local tries = 0

local manager = object({
  CreateProject = function()
    tries = tries + 1
    if faults['names-taken'] or (faults['name-taken'] and tries == 1) then return nil end
    return project
  end,
  GetCurrentProject = function()
    if not faults['no-project'] then return project end
  end,
  SaveProject = function() return true end,
})

bmd = { wait = function() end }
if not faults.closed then
  resolve = object({
    GetProductName = function() return 'DaVinci Resolve Studio' end,
    GetVersionString = function() return '19.1.3' end,
    GetProjectManager = function() return manager end,
  })
end

dofile(arg[1])

if current then
  for _, kind in ipairs({ 'video', 'audio', 'subtitle' }) do
    for index, track in ipairs(details[current][kind]) do
      for _, item in ipairs(track) do
        local facts = details[item]
        local fields = { 'item', kind, index, facts.from or '', facts.to or '', facts.at or '', facts.Pan or '', facts.path }
        for at, field in ipairs(fields) do fields[at] = tostring(field) end
        print(table.concat(fields, '\t'))
      end
    end
  end
end

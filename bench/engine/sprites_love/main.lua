-- The same picture as SpritesBench.cpp: sprites of one atlas that move and turn, labels whose text changes.
local SPRITES, SIDE, ROUNDS, FRAMES = 10000, 32, 10, 20
local labels = tonumber(arg[2] or "0")

function love.run()
  local data = love.image.newImageData(256, 256)
  data:mapPixel(function(x, y)
    local cell = math.floor(x / SIDE) + 8 * math.floor(y / SIDE)
    return cell / 64, 1 - cell / 64, 0.5, ((x % SIDE) - 16) ^ 2 + ((y % SIDE) - 16) ^ 2 < 250 and 1 or 0
  end)
  local atlas = love.graphics.newImage(data)
  local quads = {}
  for i = 0, 63 do quads[i] = love.graphics.newQuad(i % 8 * SIDE, math.floor(i / 8) * SIDE, SIDE, SIDE, 256, 256) end
  local font = love.graphics.newFont(20)
  love.graphics.setFont(font)
  local canvas = love.graphics.newCanvas(1280, 720)

  local function draw(frame)
    love.graphics.setCanvas(canvas)
    love.graphics.clear(0, 0, 0, 1)
    for i = 0, SPRITES - 1 do
      local x, y = (i * 37 + frame * (1 + i % 5)) % 1280, (i * 91 + frame * (1 + i % 3)) % 720
      love.graphics.draw(atlas, quads[i % 64], x, y, frame * 0.01 + i, 1, 1, 16, 16)
    end
    for i = 0, labels - 1 do
      love.graphics.print("Label " .. i .. ": " .. frame * 7 + i, 20 + i % 8 * 155, 20 + math.floor(i / 8) * 27)
    end
    love.graphics.setCanvas()
  end

  local time, work = 1e9, 1e9
  for round = 0, ROUNDS - 1 do
    local start, workStart = love.timer.getTime(), os.clock()
    for frame = round * FRAMES + 1, (round + 1) * FRAMES do draw(frame) end
    canvas:newImageData()
    time = math.min(time, (love.timer.getTime() - start) * 1000 / FRAMES)
    work = math.min(work, (os.clock() - workStart) * 1000 / FRAMES)
  end
  print("time " .. time .. " work " .. work)
  return function() return 0 end
end

-- Draws the same picture as Sprites.cpp: moving and turning sprites of one atlas, and labels whose text changes. For each
-- line on standard input it draws ten frames and then prints "drawn".
local SPRITES, SIDE, FRAMES = 10000, 32, 10

function love.run()
  local labels = tonumber(arg[2])
  local data = love.image.newImageData(256, 256)
  data:mapPixel(function(x, y)
    local cell = math.floor(x / SIDE) + 8 * math.floor(y / SIDE)
    return cell / 64, 1 - cell / 64, 0.5, ((x % SIDE) - 16) ^ 2 + ((y % SIDE) - 16) ^ 2 < 250 and 1 or 0
  end)
  local atlas = love.graphics.newImage(data)
  local quads = {}
  for i = 0, 63 do quads[i] = love.graphics.newQuad(i % 8 * SIDE, math.floor(i / 8) * SIDE, SIDE, SIDE, 256, 256) end
  love.graphics.setFont(love.graphics.newFont(20))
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

  local frame = 0
  io.stdout:setvbuf("line")
  for _ in io.lines() do
    for _ = 1, FRAMES do
      frame = frame + 1
      draw(frame)
    end
    canvas:newImageData()
    print("drawn")
  end
  return function() return 0 end
end

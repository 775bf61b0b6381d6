/*
 * Collects pictures with their names and lays them out row by row on one page. Add fits each
 * picture into a cell at once, so Draw only has to place them. The labels are gathered as a single
 * SVG drawing and laid over the page last.
 */
#include "pictures/Sheet.h"

#include "pictures/Shapes.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr int Gap = 8, LabelHeight = 18;

}  // namespace

void Sheet::Add(std::string name, art::Canvas picture) {
    // The 1 keeps small pictures from growing. A picture of 400 by 100 in a cell of 200 by 100
    // gets 0.5 and becomes 200 by 50.
    const float scale =
        std::min({1.0f, float(_cell.x) / float(picture.Width), float(_cell.y) / float(picture.Height)});
    if (scale < 1)
        picture = picture.Shrunk(int(float(picture.Width) * scale), int(float(picture.Height) * scale));
    _entries.push_back({std::move(name), std::move(picture)});
}

art::Canvas Sheet::Draw(const Shapes& shapes) const {
    // Rounds up, so 7 entries in 3 columns take 3 rows.
    const int rows = (int(_entries.size()) + _columns - 1) / _columns;
    const glm::ivec2 step(_cell.x + Gap, _cell.y + Gap + LabelHeight);
    art::Canvas result(_columns * step.x + Gap, rows * step.y + Gap, glm::vec4(_paper, 1));
    std::string labels;
    for (int i = 0; i < int(_entries.size()); ++i) {
        const Entry& entry = _entries[size_t(i)];
        const int left = Gap + i % _columns * step.x, top = Gap + i / _columns * step.y;
        result.Put(entry.Picture, left + (_cell.x - entry.Picture.Width) / 2,
                   top + (_cell.y - entry.Picture.Height) / 2);
        labels += fmt::format(
            R"svg(<text x="{}" y="{}" font-family="Lato" font-size="12" text-anchor="middle" fill="white">{}</text>)svg",
            left + _cell.x / 2, top + _cell.y + 13, entry.Name);
    }
    const art::Plane text = shapes.DrawSvg(labels, result.Width, result.Height);
    // The paper's green decides between dark ink and light ink.
    const float ink = _paper.y > 0.2f ? 0.02f : 0.6f;
    for (int y = 0; y < result.Height; ++y)
        for (int x = 0; x < result.Width; ++x) result.Over(x, y, art::Light(ink), text.At(x, y));
    return result;
}

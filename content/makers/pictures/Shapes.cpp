/*
 * Draws silhouettes as masks by writing SVG and letting rsvg-convert turn it into pixels. Icon
 * bodies are read once from the package into a table, which Draw looks up for each placing and
 * wraps in a transform before it hands the whole to DrawSvg. DrawSvg runs the converter only for a
 * drawing whose mask is not yet in the kept folder, then reads the mask back as a plane of values.
 */
#include "pictures/Shapes.h"

#include "common/Canvas.h"
#include "common/Noise.h"

#include <fmt/format.h>
#include <rapidjson/document.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <stdexcept>

Shapes::Shapes(const std::filesystem::path& package, std::filesystem::path kept) : _kept(std::move(kept)) {
    const std::string text = art::ReadWhole(package / "icons.json");
    rapidjson::Document document;
    document.Parse(text.c_str());
    if (document.HasParseError() || !document.HasMember("icons"))
        throw std::runtime_error("no icons in " + package.string());
    for (const auto& icon : document["icons"].GetObject())
        _bodies[icon.name.GetString()] = icon.value["body"].GetString();
    std::filesystem::create_directories(_kept);
}

// An unknown name throws, so a misspelt icon stops the build instead of leaving a hole in a
// picture.
const std::string& Shapes::Body(const std::string& icon) const {
    const auto found = _bodies.find(icon);
    if (found == _bodies.end()) throw std::runtime_error("no icon \"" + icon + "\"");
    return found->second;
}

art::Plane Shapes::Draw(const std::vector<Placing>& placings, int pixels) const {
    std::string body;
    // Each shape cuts a line out of those behind it, so that they can be told apart.
    std::vector<Placing> order = placings;
    // Shapes lower on the picture come later and so stand in front. Equal heights keep the order
    // of the list.
    std::stable_sort(order.begin(), order.end(),
                     [](const Placing& a, const Placing& b) { return a.At.y < b.At.y; });
    const char* line =
        order.size() > 1 ? R"svg( stroke="black" stroke-width="28" paint-order="stroke")svg" : "";
    for (const Placing& placing : order) {
        const float scale = placing.Size / 512;
        // SVG applies these from right to left: centre the icon on the origin, size and mirror it,
        // turn it, flatten it, move it to its place. Flattening comes after the turn, so a turned
        // shape still lies on level ground. A Size of 400 gives a scale of 0.78125.
        body += fmt::format(R"svg(<g{} transform="translate({:.2f} {:.2f}) scale(1 {:.3f}) rotate({:.2f}))svg"
                            R"svg( scale({:.5f} {:.5f}) translate(-256 -256)">{}</g>)svg",
                            line, placing.At.x, placing.At.y, placing.Flat, placing.Turn,
                            placing.Flip ? -scale : scale, scale, Body(placing.Icon));
    }
    return DrawSvg(fmt::format(R"svg(<g transform="scale({:.5f})">{}</g>)svg", float(pixels) / 512, body),
                   pixels, pixels);
}

art::Plane Shapes::DrawSvg(const std::string& body, int width, int height) const {
    const std::string svg = fmt::format(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{1}" viewBox="0 0 {0} {1}" )"
        R"(color="white">{2}</svg>)",
        width, height, body);
    // The name is made from the whole text, size included, so a changed drawing gets a new file
    // and an old mask is not taken for it.
    const std::string name = fmt::format("{:08x}{:08x}", art::Hash(svg), art::Hash(svg + "2"));
    const std::filesystem::path mask = _kept / (name + ".png");
    if (!std::filesystem::exists(mask)) {
        // Two threads may draw the same shape at the same time, so each writes files of its own.
        static std::atomic<int> running = 0;
        const std::string own = name + "." + std::to_string(++running);
        const std::filesystem::path drawing = _kept / (own + ".svg"), part = _kept / (own + ".part");
        art::WriteIfChanged(drawing, svg);
        const std::string command = fmt::format("rsvg-convert -o '{}' '{}'", part.string(), drawing.string());
        if (std::system(command.c_str()) != 0) throw std::runtime_error("failed: " + command);
        // The mask appears under its final name only once it is finished, because the test above
        // takes any existing file as complete.
        std::filesystem::rename(part, mask);
        std::filesystem::remove(drawing);
    }
    const art::Canvas drawn = art::ReadPng(mask);
    art::Plane result(drawn.Width, drawn.Height);
    // Opacity times red: white ink counts in full, while the black line between shapes counts as
    // nothing.
    for (size_t i = 0; i < result.Values.size(); ++i)
        result.Values[i] = drawn.Pixels[i].w * drawn.Pixels[i].x;
    return result;
}

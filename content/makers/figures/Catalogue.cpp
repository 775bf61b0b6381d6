/*
 * Writes the facts about figures, boards and obstacles as JSON text. Catalogue joins three lists;
 * List lays out one of them and calls the Tell overload for its type on each item. The order of
 * the output is that of the vectors passed in.
 */
#include "figures/Catalogue.h"

#include <fmt/format.h>

std::string Code(Colour colour) {
    // int() cuts off the fraction, so adding 0.5 rounds to the nearest: a part of 0.5 gives 128,
    // written as 80.
    const glm::vec3 c = colour.Clamped().Parts() * 255.0f + 0.5f;
    return fmt::format("#{:02x}{:02x}{:02x}", int(c.x), int(c.y), int(c.z));
}

namespace {
template <class T>
std::string List(const std::vector<const T*>& things, std::string (*tell)(const T&)) {
    // The separator goes before each item except the first, because JSON allows no comma after the
    // last.
    std::string text;
    for (const T* thing : things) text += (text.empty() ? "\n        " : ",\n        ") + tell(*thing);
    return "[" + text + "\n    ]";
}

std::string Tell(const Figure& figure) {
    // A figure without this clip, or without the attack, gets 0 for the numbers taken from it.
    const Clip* run = figure.Solid.FindClip("run");
    const Clip* swing = figure.Solid.FindClip("attack_03");
    return fmt::format(R"({{"name": "{}", "runSpeed": {:.2f}, "hitTime": {:.2f}, "endTime": {:.2f}}})",
                       figure.Solid.Name, run ? run->Stride : 0, swing ? swing->Strike : 0,
                       swing ? swing->Length() : 0);
}

std::string Quoted(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "\"" : ", \"") + name + "\"";
    return "[" + text + "]";
}

std::string Tell(const Board& board) {
    // Doubled braces are literal ones in fmt.
    return fmt::format(
        R"({{"name": "{}", "sizeX": {}, "sizeY": {}, "options": {}, "moves": {}, "ambient": "{}", )"
        R"("ambientIntensity": {:.2f}, "fog": "{}", "fogNear": {}, "fogFar": {}}})",
        board.Solid.Name, board.SizeX, board.SizeY, Quoted(board.Options()), Quoted(board.Moves()),
        Code(board.Ambient), board.AmbientIntensity, Code(board.Fog), board.FogNear, board.FogFar);
}

std::string Tell(const Obstacle& obstacle) {
    return fmt::format(R"({{"name": "{}", "sizeX": {}, "sizeY": {}, "blocksSight": {}}})",
                       obstacle.Solid.Name, obstacle.SizeX, obstacle.SizeY, obstacle.BlocksSight);
}
}  // namespace

std::string Catalogue(const std::vector<const Figure*>& figures, const std::vector<const Board*>& boards,
                      const std::vector<const Obstacle*>& obstacles) {
    return "{\n    \"figures\": " + List<Figure>(figures, Tell) +
           ",\n    \"boards\": " + List<Board>(boards, Tell) +
           ",\n    \"obstacles\": " + List<Obstacle>(obstacles, Tell) + "\n}\n";
}

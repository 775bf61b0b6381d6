#include "figures/Templates.h"

#include "figures/Catalogue.h"

#include <fmt/format.h>

#include <cctype>

namespace {

// "tree_autumn": "Tree autumn".
std::string Title(std::string name) {
    for (char& letter : name)
        if (letter == '_') letter = ' ';
    name[0] = char(std::toupper(name[0]));
    return name;
}

std::string FileName(const std::string& model) { return model.substr(model.rfind('/') + 1); }

std::string At(const std::string& part, const std::string& component) {
    return fmt::format("        <at path=\"{}\"><{}/></at>\n", part, component);
}

std::string Object(const std::string& name, const std::string& content) {
    return fmt::format("<template>\n    <object name=\"{}\">\n{}    </object>\n</template>\n", name, content);
}

}  // namespace

std::string Template(const Board& board, const std::string& model) {
    std::string content =
        fmt::format("        <LevelTemplate SizeX=\"{}\" SizeY=\"{}\"/>\n", board.SizeX, board.SizeY);
    for (const char* side : {"North", "South", "East", "West"})
        content += fmt::format("        <LevelObject Name=\"{0}\" WorldObject=\"{0}\"/>\n", side);
    content += fmt::format("        <AudioSource Clip=\"{}\" Loop=\"true\" PlayOnAwake=\"true\"/>\n",
                           board.Ambience);
    // Its shadows are painted.
    content += fmt::format("        <ModelInstance Model=\"{}\" Shadow=\"false\"/>\n", model);
    for (const std::string& option : board.Options()) content += At(option, "LevelTemplateOption");
    for (const Model::Part& part : board.Solid.Parts)
        if (part.Name.starts_with("Fire")) content += At(part.Name, "GameMapObjectTag Label=\"fire\"");
    content += fmt::format(
        "        <object name=\"light\"><LevelTemplateOptionLighting AmbientColor=\"{}\" "
        "AmbientIntensity=\"{:.2f}\"\n            Fog=\"true\" FogColor=\"{}\" FogNear=\"{}\" "
        "FogFar=\"{}\"/></object>\n",
        Code(board.Ambient), board.AmbientIntensity, Code(board.Fog), board.FogNear, board.FogFar);
    return Object(FileName(model), content);
}

std::string Template(const Obstacle& obstacle, const std::string& model) {
    const std::string own =
        fmt::format("Name=\"{}\" Size=\"{} {}\" BlockLOS=\"{}\"", Title(obstacle.Solid.Name), obstacle.SizeX,
                    obstacle.SizeY, obstacle.BlocksSight);
    if (!obstacle.IsSeen())
        return Object(FileName(model),
                      fmt::format("        <GameObstacle {}/>\n        <object name=\"Speech\" at=\"0 1 0\">"
                                  "<GameMapObjectTag Label=\"speech\"/></object>\n",
                                  own));
    std::string content = fmt::format("        <GameObstacle {} RotateObject=\"RotateObject\"/>\n", own);
    content += fmt::format("        <ModelInstance Model=\"{}\"/>\n", model);
    content += At("Speech", "GameMapObjectTag Label=\"speech\"");
    if (obstacle.Solid.Find("Fire") >= 0) content += At("Fire", "GameMapObjectTag Label=\"fire\"");
    return Object(FileName(model), content);
}

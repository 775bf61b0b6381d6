/*
 * Reads from a list of paintings which figures have to be cut out, and gives each a file name made
 * of its settings. The name is also the key of the map, so figures that agree in it share one
 * picture.
 */
#include "common/Cutout.h"

#include <fmt/format.h>

#include <pugixml.hpp>
#include <stdexcept>

namespace art {

Cutout::Cutout(const pugi::xml_node& figure)
    : Model(figure.attribute("model").value()),
      Clip(figure.attribute("clip").as_string("idle")),
      Time(figure.attribute("time").as_float()),
      Look(figure.attribute("look").as_float(30)),
      Above(figure.attribute("above").as_float(8)) {}

std::map<std::string, Cutout> Cutout::FindAll(const std::filesystem::path& paintings) {
    pugi::xml_document document;
    if (const pugi::xml_parse_result read = document.load_file(paintings.c_str()); !read)
        throw std::runtime_error(paintings.string() + ": " + read.description());
    std::map<std::string, Cutout> all;
    for (const pugi::xpath_node& found : document.select_nodes("//figure[@model]")) {
        const Cutout cutout(found.node());
        // emplace keeps the first entry when a name comes again. Times are compared as they are
        // printed: 0.401 and 0.404 both become 0.40.
        all.emplace(cutout.FileName(), cutout);
    }
    return all;
}

std::string Cutout::FileName() const {
    return fmt::format("{}-{}-{:.2f}-{:.0f}-{:.0f}.png", Model, Clip, Time, Look, Above);
}

}  // namespace art

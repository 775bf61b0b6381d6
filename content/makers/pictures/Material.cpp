/*
 * Turns an element's attributes into the materials of its parts. The attribute `of` lists names,
 * each starting from a fixed row of a table, and further attributes then change that copy. The
 * result keeps the order of the names, because a material belongs to a part by its position.
 */
#include "pictures/Material.h"

#include "pictures/Words.h"

#include <map>
#include <sstream>
#include <stdexcept>

namespace {

// Returns a copy, which Find may change without touching the table. The rows fill the fields in
// the order of their declaration: tint, gloss, sharpness, wear, grain, glow, core; fields left out
// keep their defaults.
Material Known(const std::string& name) {
    using art::ParseColour;
    static const std::map<std::string, Material> materials = {
        {"steel", {ParseColour("#8797A8"), 1.0f, 22, 0.35f, {34, 5}}},
        {"iron", {ParseColour("#56606C"), 0.6f, 14, 0.5f, {12, 12}}},
        {"gold", {ParseColour("#D9A441"), 1.1f, 18, 0.3f, {26, 9}}},
        {"bronze", {ParseColour("#A9713A"), 0.7f, 14, 0.45f, {14, 12}}},
        {"wood", {ParseColour("#85582F"), 0.12f, 8, 0.6f, {40, 5}}},
        {"leather", {ParseColour("#7A4B2B"), 0.2f, 8, 0.5f, {12, 10}}},
        {"bone", {ParseColour("#DCCDA8"), 0.2f, 10, 0.45f, {10, 10}}},
        {"stone", {ParseColour("#7B828A"), 0.05f, 6, 0.7f, {14, 11}}},
        {"cloth", {ParseColour("#8E62C7"), 0.05f, 5, 0.35f, {6, 40}}},
        {"skin", {ParseColour("#C98D63"), 0.15f, 9, 0.2f, {20, 20}}},
        {"leaf", {ParseColour("#6FB04A"), 0.25f, 10, 0.4f, {12, 12}}},
        {"feather", {ParseColour("#F2E6CF"), 0.1f, 7, 0.35f, {30, 5}}},
        {"paper", {ParseColour("#E4CF9F"), 0.05f, 5, 0.35f, {22, 22}}},
        {"glass", {ParseColour("#9FC4D8"), 1.5f, 40, 0.1f, {30, 30}}},
        {"crystal", {ParseColour("#4A90C8"), 1.4f, 26, 0.2f, {20, 20}, 0.35f}},
        {"dark", {ParseColour("#10141B"), 0.15f, 8, 0.4f, {18, 18}}},
        {"fire", {ParseColour("#E0551E"), 0, 8, 0.5f, {30, 30}, 1, art::Light(1.5f, 1.2f, 0.6f)}},
        {"light", {ParseColour("#D9A441"), 0, 8, 0.2f, {30, 30}, 1, art::Light(1.5f, 1.4f, 1.1f)}},
    };
    if (name == "none") return {.Absent = true};
    const auto found = materials.find(name);
    if (found == materials.end()) throw std::runtime_error("no material \"" + name + "\"");
    return found->second;
}

}  // namespace

std::vector<Material> Material::Find(const Words& words) {
    std::vector<Material> result;
    // An element without `of` is plain steel.
    std::istringstream names(words.Text("of", "steel"));
    for (std::string name; names >> name;) {
        // "cloth:#A8283A" splits into the material "cloth" and the tint "#A8283A".
        const size_t colon = name.find(':');
        Material material = Known(name.substr(0, colon));
        if (colon != std::string::npos) material.Tint = words.NamedColour(name.substr(colon + 1));
        // The attribute `colour` counts for each part in the list and wins over a colour after a
        // colon.
        material.Tint = words.Colour("colour", material.Tint);
        // Must follow the tint, from which it derives a brighter core. It tests the table's glow,
        // before the attribute is read: "fire" and "light" have 1 and keep their own cores, while
        // "crystal" with 0.35 gets a derived one.
        if (material.Glow < 1) material.Core = art::Mix(material.Tint, art::Light(1), 0.3f) * 1.5f;
        material.Core = words.Colour("core", material.Core);
        material.Glow = words.Number("glow", material.Glow);
        material.Gloss = words.Number("gloss", material.Gloss);
        // "none" is added as well: its entry holds the place of the part left out, so later names
        // still meet their parts.
        result.push_back(material);
    }
    // Reached when `of` is present but blank.
    if (result.empty()) throw std::runtime_error("a figure is made of nothing");
    return result;
}

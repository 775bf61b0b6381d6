/*
 * Reads the JSON card list and reduces each card to what its picture needs. A field that a card
 * leaves out is taken from the object "defaults", and the card's type decides the folder of its
 * image. Problems in the file end in an exception, so a caller gets the whole list or nothing.
 */
#include "pictures/CardList.h"

#include "common/Canvas.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include <algorithm>
#include <map>
#include <stdexcept>

namespace {

// Types without a row belong to "CardImages"; type "a", for example, ends there.
std::string FolderOf(const std::string& type) {
    static const std::map<std::string, std::string> folders = {
        {"w", "CardEquipmentImages"},  {"m", "CardEquipmentImages"},  {"o", "CardEquipmentImages"},
        {"c", "CardEquipmentImages"},  {"rc", "CardEquipmentImages"}, {"rq", "CardEquipmentImages"},
        {"cr", "CardEquipmentImages"}, {"wb", "CardEquipmentImages"}, {"wa", "CardAllyImages"},
        {"wm", "CardLandmarkImages"},  {"wl", "CardLevelImages"},
    };
    const auto found = folders.find(type);
    return found == folders.end() ? "CardImages" : found->second;
}

}  // namespace

std::vector<ListedCard> ReadCardList(const std::filesystem::path& file) {
    rapidjson::Document document;
    const std::string text = art::ReadWhole(file);
    document.Parse(text.c_str());
    if (document.HasParseError())
        throw std::runtime_error(
            file.string() + ":" +
            std::to_string(1 + std::count(text.begin(), text.begin() + document.GetErrorOffset(), '\n')) +
            ": " + rapidjson::GetParseError_En(document.GetParseError()));
    // The test for an object comes first because HasMember may be asked of objects only.
    if (!document.IsObject() || !document.HasMember("cards") || !document.HasMember("defaults"))
        throw std::runtime_error("no card list: " + file.string());
    std::vector<ListedCard> result;
    const rapidjson::Value& usual = document["defaults"];
    for (const auto& card : document["cards"].GetArray()) {
        // The card's own value wins over the default, and a key that both lack throws. The return
        // type is spelled out because a plain lambda would try to return a rapidjson Value by
        // copy, which that class forbids.
        const auto find = [&](const char* key) -> const rapidjson::Value& {
            const rapidjson::Value& holder = card.HasMember(key) ? card : usual;
            if (!holder.IsObject() || !holder.HasMember(key))
                throw std::runtime_error("a card without " + std::string(key));
            return holder[key];
        };
        const std::string type = find("type").GetString();
        // Pays compares through a string_view, since two plain char pointers would be compared by
        // address and not by their letters.
        result.push_back({.Name = find("name").GetString(),
                          .Text = find("text").GetString(),
                          .Type = type,
                          .Class = find("class").GetString(),
                          .Rarity = find("rarity").GetInt(),
                          .Power = find("power").GetInt(),
                          .Image = find("image").GetString(),
                          .Folder = FolderOf(type),
                          .Pays = std::string_view(find("main").GetString()) == "r"});
    }
    return result;
}

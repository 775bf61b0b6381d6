#include "pictures/CardList.h"

#include "common/Canvas.h"

#include <rapidjson/document.h>

#include <map>
#include <stdexcept>

namespace {

std::string FolderOf(const std::string& type) {
    static const std::map<std::string, std::string> Folders = {
        {"w", "CardEquipmentImages"},  {"m", "CardEquipmentImages"},  {"o", "CardEquipmentImages"},
        {"c", "CardEquipmentImages"},  {"rc", "CardEquipmentImages"}, {"rq", "CardEquipmentImages"},
        {"cr", "CardEquipmentImages"}, {"wb", "CardEquipmentImages"}, {"wa", "CardAllyImages"},
        {"wm", "CardLandmarkImages"},  {"wl", "CardLevelImages"},
    };
    const auto found = Folders.find(type);
    return found == Folders.end() ? "CardImages" : found->second;
}

}  // namespace

std::vector<ListedCard> ReadCardList(const std::filesystem::path& file) {
    rapidjson::Document document;
    document.Parse(art::ReadWhole(file).c_str());
    if (document.HasParseError() || !document.IsObject() || !document.HasMember("cards"))
        throw std::runtime_error("no card list: " + file.string());
    std::vector<ListedCard> result;
    for (const auto& card : document["cards"].GetArray())
        result.push_back({card["id"].GetInt(), card["name"].GetString(), card["image"].GetString(),
                          FolderOf(card["type"].GetString()),
                          std::string_view(card["main"].GetString()) == "r"});
    return result;
}

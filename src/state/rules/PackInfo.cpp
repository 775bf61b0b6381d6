/*
 * Fills a card pack from its JSON node, while the player's own streak counts arrive separately
 * through UpdateStreaksUsers.
 */
#include "state/rules/PackInfo.h"

#include "state/codes/ServerConst.h"

PackInfo::PackInfo(std::string key, const engine::Json& node) : ID(std::move(key)) {
    PackInfo::UpdateFromJSON(node);
}

void PackInfo::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    Name = node["name"].TextOr("");
    CardCount = node["cards"].Int();
    // At most the first character decides the type; an empty text simply gives an empty piece.
    CardType = ServerConst::ToCardType(node["type"].View().substr(0, 1));
    Rates = JSONHelper::MakeStringDicFromJSON(node["rates"]);
    // Without this key the earlier streaks stay.
    if (node.Has("streak")) Streaks = JSONHelper::MakeIntDicFromJSON(node["streak"]);
    if (node.Has("text")) Text = node["text"].TextOr("");
}

void PackInfo::UpdateStreaksUsers(const engine::Json& counts) {
    StreaksUser = JSONHelper::MakeIntDicFromJSON(counts);
}

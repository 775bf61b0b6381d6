#pragma once
#include "engine/data/Files.h"
#include "state/cards/HeroCard.h"
#include "state/heroes/ServerHero.h"
#include "state/store/ServerIAPProduct.h"
#include "support/CardTexts.h"

#include <fstream>
#include <sstream>
#include <string>

inline std::string WholeFile(const std::string& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

// A record as the server sends it, of a card as it is written in a card list.
inline std::shared_ptr<ServerCard> CardOf(const engine::Json& card, const engine::Json& list) {
    std::string text;
    const auto add = [&](const engine::Json& field) {
        const std::string name(field.View());
        const std::string key = name == "catalogue" && !card.Has("catalogue") ? "id" : name;
        const engine::Json value = card.Has(key) ? card[key] : list["defaults"][name];
        text += (text.empty() ? "" : "|") + std::string(value.View());
    };
    for (const engine::Json& field : list["fields"]) add(field);
    if (card.Has("upgradedText"))
        for (const engine::Json& field : list["upgradedFields"]) add(field);
    return std::make_shared<ServerCard>(TextNode(text));
}

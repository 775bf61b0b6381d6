#include "devtools/makers/CardListReader.h"

#include "devtools/makers/OutputFolder.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerCardCrate.h"
#include "state/cards/ServerHero.h"

namespace {

engine::Json Parse(const std::string& text) {
    try {
        return engine::Json::Parse(text);
    } catch (const engine::JsonError&) {
        return {};
    }
}

std::shared_ptr<ServerCard> Crate(const engine::Json& crate) {
    auto card = std::make_shared<ServerCardCrate>(ServerCard::CardType::Crate);
    card->Name = crate["n"].TextOr("");
    card->Image = crate["i"].TextOr("");
    return card;
}

}  // namespace

std::optional<RecordList<ServerCard>> CardListReader::Read(const std::string& reply) {
    const engine::Json list = Parse(reply);
    if (!list["cards"].IsArray()) return {};
    RecordList<ServerCard> cards = JSONSerializable::ListFromJSON<ServerCard>(list["cards"], {"shortIDs"});
    if (list.Has("crates")) engine::LogInfo("CRATES");
    for (const engine::Json& crate : list["crates"].Elements()) cards.push_back(Crate(crate));
    for (const engine::Json& hero : list["heroes"].Elements()) {
        const auto card = std::make_shared<HeroCard>(hero);
        cards.push_back(card);
        cards.insert(cards.end(), card->Hero->LevelSkills.begin(), card->Hero->LevelSkills.end());
    }
    return cards;
}

std::shared_ptr<ServerCard> CardListReader::ReadOne(const std::string& reply) {
    const engine::Json list = Parse(reply);
    return list.IsArray() && list.Size() > 0 ? std::make_shared<ServerCard>(list[0]) : nullptr;
}

std::shared_ptr<ServerCard> CardListReader::Upgraded(const ServerCard& card) {
    auto upgraded = std::make_shared<ServerCard>(card, false);
    upgraded->IsUpgrade = upgraded->ShowUpgradedIfAny = true;
    upgraded->NumberUpgraded = 1;
    return upgraded;
}

std::string CardListReader::FaceFile(const ServerCard& card) {
    return OutputFolder::SafeName(card.Hash()) + ".png";
}

std::string CardListReader::CopyFile(const ServerCard& card) {
    std::string name = std::to_string(card.CardID) + (card.NumberUpgraded > 0 ? "U" : "");
    if (card.Type == ServerCard::CardType::Crate) name = "crate_" + OutputFolder::SafeName(card.Name);
    if (const auto* hero = dynamic_cast<const HeroCard*>(&card))
        name = "hero_" + std::to_string(hero->Hero->HeroID);
    return name + ".png";
}

/*
 * Reads a participant from one text with fields split by "|". The third field, the kind, decides
 * which fields follow: "f" brings all of them, "s" status and name, "i" sizes and potions. What a
 * kind lacks keeps its earlier value.
 */
#include "state/battles/ServerGameUser.h"

#include "foundation/records/DataString.h"

void ServerGameUser::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    DataString parts(node.TextOr(""), '|');
    ServerGameUser read = *this;  // a text that ends too early changes nothing
    read.UserID = parts.NextInt();
    read.RealUserID = parts.NextInt();
    if (read.RealUserID == 0) read.RealUserID = read.UserID;
    const std::string kind = parts.NextString();
    if (kind == "f" || kind == "s") {
        read.ReadStatus(parts.NextView());
        read.Name = parts.NextString();
    }
    if (kind == "f") read.DeckID = parts.NextInt();
    if (kind == "f" || kind == "i") {
        // Each NextInt takes the next field, so the order here must be the order in the text.
        for (int32_t* size : {&read.HandSize, &read.DeckSize, &read.DiscardSize, &read.DeckMinSize})
            *size = parts.NextInt();
        for (const char* group : {"heal", "power"}) read.Consumables.Set(group, parts.NextInt());
        if (kind == "f") read.CamDirection = parts.NextInt();
        read.HandMaxSize = parts.NextInt();
    }
    *this = read;
}

void ServerGameUser::ReadStatus(std::string_view letter) {
    Status = letter == "w" ? UserStatus::Win : letter == "l" ? UserStatus::Lose : UserStatus::Active;
}

#include "battle/actions/log/LogActionCards.h"

#include "battle/actions/log/LogLine.h"
#include "net/session/VaneNetwork.h"

#include <fmt/format.h>

namespace {

void Write(int32_t userID, const LogActionCards::Cards& cards, const char* own, const char* others,
           const char* where) {
    const bool isPlayer = userID == VaneNetwork::GetUserID();
    LogLine::Write(fmt::format(
        "{} {}{}.", isPlayer ? "<#77FF77>YOU</color>" : "<#FF7777>ENEMY</color>", isPlayer ? own : others,
        LogLine::Bright(fmt::format("{}", fmt::join(LogLine::Names(cards), ", "))) + where));
}

}  // namespace

void LogActionCards::RecordDrawCards(int32_t userID, const Cards& cards) {
    Write(userID, cards, "draw ", "draws ", "");
}

void LogActionCards::RecordDrawCardsFromDiscard(int32_t userID, const Cards& cards) {
    Write(userID, cards, "draw ", "draws ", " from discard pile");
}

void LogActionCards::RecordDiscardCards(int32_t userID, const Cards& cards) {
    Write(userID, cards, "discard ", "discards ", "");
}

void LogActionCards::RecordCardsToDeck(int32_t userID, const Cards& cards) {
    Write(userID, cards, "shuffle ", "shuffle ", " into the deck");
}

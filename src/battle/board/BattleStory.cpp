/*
 * Plays a battle's story without a screen. Questions are answered with an option's id, not its
 * place in the list, and the only state kept is whether the screen is black.
 */
#include "battle/board/BattleStory.h"

#include "battle/board/NextFrame.h"
#include "engine/data/Unicode.h"

namespace {

// The id of the first option that is open to everybody (without "d"), else of the first option.
int32_t FirstOpen(const engine::Json& options) {
    // With ids 5 (has "d") and 7 the answer is 7; if both have "d", it is 5.
    for (const engine::Json& option : options.Elements())
        if (!option.Has("d")) return option["id"].Int();
    return options[0]["id"].Int();
}

}  // namespace

float BattleStory::SecondsToRead(std::string_view text) {
    // A text of length 40 gets 2 + 40 / 20 = 4 seconds.
    return 2 + static_cast<float>(engine::TextLength(text)) / 20;
}

void BattleStory::ShowNote(const Note&, Callback closed) { AnswerInNextFrame(std::move(closed)); }

void BattleStory::ShowBlack(float seconds, const std::string&, Callback done) {
    // A time of 0 or more also clears a black set earlier.
    _black = seconds < 0;
    AnswerInNextFrame(std::move(done));
}

void BattleStory::ShowDialogue(const std::string&, const engine::Json& options, int32_t forcedOption,
                               Choice chosen) {
    // 0 is a valid forced id; only negative values leave the choice to FirstOpen.
    AnswerInNextFrame(std::move(chosen), forcedOption >= 0 ? forcedOption : FirstOpen(options));
}

void BattleStory::ShowDialogueInitiate(const engine::Json& options, Choice chosen) {
    AnswerInNextFrame(std::move(chosen), FirstOpen(options));
}

void BattleStory::ShowDialogueNextLevel(const engine::Json& options, Choice chosen) {
    AnswerInNextFrame(std::move(chosen), FirstOpen(options));
}

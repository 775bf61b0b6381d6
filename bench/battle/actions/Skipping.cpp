/*
 * Builds a story as JSON text, queues it on a board and skips it before the next frame. Skip is
 * one whole cycle from parsing to the check that nothing plays any more, so it can be repeated on
 * the same board. The measurement sets that cycle against parsing alone, then against stories of a
 * tenth of the length.
 */
#include "battle/scene/LevelManager.h"
#include "engine/app/Engine.h"
#include "engine/core/World.h"
#include "engine/data/Json.h"
#include "support/Measure.h"

#include <fmt/format.h>

// The time that skipping a story takes: its lasting effects are applied at once, however long it is.

namespace {

struct Board : LevelManager {
    using LevelManager::_game;
};

// The first action stands before the loop, so each later one can begin with a comma and the text
// holds exactly the given number of elements, if that is at least one.
std::string Story(int elements) {
    std::string text = R"({"actions":[{"t":"x"})";
    for (int i = 1; i < elements; ++i) {
        text += fmt::format(R"(,{{"t":"obj","txt":"Keep to the path, and count the stones: {}","sk":1)", i);
        text += i % 10 == 0 ? R"(,"hsm":[{"id":1,"ml":1,"al":0},{"id":2,"l":12}]})" : "}";
    }
    return text + "]}";
}

void Skip(Board& board, const std::string& story) {
    board.Queue.PerformActions(board.Queue.ReadActions(engine::Json::Parse(story)), {}, false);
    board.Queue.SkipActions();
    engine::World::Instance().Frame(0.02);
    engine::Check(!board.PerformingActions(), "the story still plays");
}

Board& MakeBoard() {
    engine::StartEngine();
    engine::Object& object = engine::Object::Create("Board");
    object.Add<TileManager>();
    Board& board = object.Add<Board>();
    board._game = std::make_shared<ServerGame>();
    return board;
}

const bench::Measurement parsing("skipped stories", [] {
    Board& board = MakeBoard();
    const std::string story = Story(10'000), tenth = Story(1'000);
    bench::PrintRatio(
        "a story of 10,000 elements, skipped: in times of its parsing", [&] { Skip(board, story); },
        [&] { engine::Json::Parse(story); }, {.Goal = 12});
    bench::PrintRatio(
        "an element of it: in times of one of a story of 1,000", [&] { Skip(board, story); },
        [&] {
            // Ten stories of 1,000 elements equal the one of 10,000, so a ratio near 1 means that
            // an element costs the same in a long story.
            for (int i = 0; i < 10; ++i) Skip(board, tenth);
        },
        {.Goal = 1.3});
    engine::ResetEngine();
});

}  // namespace

/*
 * Compares the filling of a card table from compact text records with the mere splitting of those
 * texts. The JSON list is built and parsed once, outside the timing, and both sides read that same
 * list. Each side checks its result and aborts on a wrong count.
 */
#include "engine/data/Json.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"
#include "support/Measure.h"

#include <fmt/format.h>

#include <cstdlib>

namespace {

constexpr int Count = 5000;

std::string LargeTable() {
    std::string text = "[";
    for (int i = 1; i <= Count; ++i)
        text += fmt::format(
            R"({0}"{1}|{1}|Rain of Reeds|a|a|ab|0|rain_of_reeds|{2}|2|2|a|Range|{3}|Enemy|Hit them.)"
            R"(|0|||0|0|||||||4|1||0")",
            i > 1 ? "," : "", i, i % 5, i % 9);
    return text + "]";
}

const bench::Measurement Cards("cards", [] {
    const engine::Json list = engine::Json::Parse(LargeTable());
    bench::PrintRatio(
        "cards: a table of 5,000 compact records is filled, in times of splitting their texts",
        [&] {
            RecordTable<ServerCard> table;
            ServerCard::ReadCards(list, table);
            if (table.size() != Count) std::abort();
        },
        [&] {
            size_t fields = 0;
            for (const engine::Json& record : list.Elements())
                fields += Util::Split(record.View(), '|').size();
            // Each record has 30 separators and so 31 fields, empty ones included: 155,000 in all.
            if (fields != Count * 31) std::abort();
        });
});

}  // namespace

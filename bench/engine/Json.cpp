/*
 * Makes a JSON text of about 2 MB and compares the time in which Json::Parse reads it with
 * RapidJSON's. Either side aborts if parsing fails, so a text given up early can't count as a fast
 * one.
 */
#include "engine/data/Json.h"

#include "support/Measure.h"

#include <fmt/format.h>
#include <rapidjson/document.h>

#include <cstdlib>

namespace {

// A reply like that with a player's collection: many small objects, compact records, short lists.
std::string LargeReply() {
    std::string text = "{\"cards\":[";
    // The size ends the loop, not a count, so changed records still give 2 MB.
    for (int i = 0; text.size() < 2000000; ++i)
        text += fmt::format(
            "{}{{\"ID\":{},\"n\":\"Card name "
            "{}\",\"v\":1.5,\"a\":[1,2,3],\"s\":\"101|101|Bolt|a|a|ab|0|bolt|2|2|3|m\"}}",
            i > 0 ? "," : "", i, i);
    return text + "]}";
}

const bench::Measurement Reply("json", [] {
    const std::string text = LargeReply();
    bench::PrintRatio(
        "json: a reply of 2 MB becomes nodes, in times of RapidJSON",
        [&] {
            if (!engine::Json::Parse(text)) std::abort();
        },
        [&] {
            rapidjson::Document document;
            if (document.Parse(text.c_str()).HasParseError()) std::abort();
        },
        {.Goal = 1.5});
});

}  // namespace

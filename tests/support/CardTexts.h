#pragma once
#include "engine/data/JsonWriter.h"
#include "foundation/text/Util.h"

#include <map>
#include <string>

inline engine::Json TextNode(const std::string& text) {
    return engine::Json::Parse(engine::JsonWriter().BeginArray().Value(text).EndArray().Text())[0];
}

// An ability with upgraded values. The player owns four copies, one of them upgraded.
constexpr const char* Bolt =
    "101|101|Bolt|a|a|ab|0|bolt|2|2|3|m|Range|5|Enemy|Deal 5 damage.|0|||0|0|||||||4|1||0|2|7|Deal 7 damage.";

// Bolt with changed fields: `changes` has the new texts by the number of the field, counted from 0.
inline std::string BoltWith(const std::map<size_t, std::string>& changes) {
    std::string text;
    const auto fields = Util::Split(Bolt, '|');
    for (size_t i = 0; i < fields.size(); ++i) {
        const auto change = changes.find(i);
        text += (i ? "|" : "") + (change == changes.end() ? std::string(fields[i]) : change->second);
    }
    return text;
}

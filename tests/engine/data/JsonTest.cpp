/*
 * Checks a JSON reader that converts leniently but parses strictly, and the writer that goes with
 * it. Parse throws JsonError on malformed text; after that, lookups and conversions do not throw
 * but yield absent nodes, zeros or empty text. Nodes stay usable after the document they came from
 * is gone. The writer accepts calls only in an order that forms valid JSON and throws Fault
 * otherwise. Its output is parsed again here, so reader and writer also check each other.
 */
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

using engine::Json;
using engine::JsonError;
using engine::JsonWriter;

namespace {

TEST(Json, ValuesAreConvertedToTheRequestedType) {
    struct Case {
        const char* Value = "";
        int Int = 0;
        double Double = 0;
        bool Bool = false;
        std::optional<std::string> Text{};
    };
    // Int accepts whole numbers that fit, also inside a string with spaces or one plus sign; 1.50,
    // 2e3 and 9999999999 (above 2147483647) give 0. Text keeps the spelling of the source, so 1.50
    // does not become 1.5. For Bool a string is true unless it is empty or reads "False", so "no"
    // is true.
    const Case cases[] = {
        {"12", 12, 12, true, "12"},
        {"\"12\"", 12, 12, true, "12"},
        {"\" +12 \"", 12, 12, true, " +12 "},
        {"-7", -7, -7, true, "-7"},
        {"\"+-7\"", 0, 0, true, "+-7"},
        {"1.50", 0, 1.5, true, "1.50"},
        {"2e3", 0, 2000, true, "2e3"},
        {"\"12|orc\"", 0, 0, true, "12|orc"},
        {"9999999999", 0, 9999999999, true, "9999999999"},
        {"0", 0, 0, true, "0"},
        {"\"\"", 0, 0, false, ""},
        {"\"False\"", 0, 0, false, "False"},
        {"\"no\"", 0, 0, true, "no"},
        {"true", 0, 0, true, "true"},
        {"false", 0, 0, false, "false"},
        {"null", 0, 0, false, std::nullopt},
        {"{\"a\":1}", 0, 0, false, std::nullopt},
        {"[1]", 0, 0, false, std::nullopt},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.Value);
        // Parse refuses a bare value at the top level, so each one is wrapped in an array and
        // taken out again.
        const Json value = Json::Parse("[" + std::string(expected.Value) + "]")[0];
        EXPECT_EQ(value.Int(), expected.Int);
        EXPECT_EQ(value.Double(), expected.Double);
        EXPECT_EQ(value.Bool(), expected.Bool);
        EXPECT_EQ(value.Text(), expected.Text);
        EXPECT_EQ(value.View(), expected.Text.value_or(""));
        EXPECT_EQ(value.TextOr("none"), expected.Text.value_or("none"));
    }
    EXPECT_EQ(Json::Parse("[9999999999]")[0].Long(), 9999999999);
}

TEST(Json, AbsentValuesReadAsNothing) {
    const Json node = Json::Parse(R"({"list":[1,null,3],"none":null,"zero":0})");
    // Wrong keys, indexes past either end, and an index or key applied to the wrong kind of node
    // all give an absent node, which can be indexed further, as in node["x"]["y"][3].
    for (const Json& absent : {node["x"], node["x"]["y"][3], node["list"][3], node["list"][-1],
                               node["list"]["a"], node[0], node["zero"]["a"], Json()}) {
        EXPECT_FALSE(absent.IsPresent());
        EXPECT_FALSE(absent.IsObject() || absent.IsArray() || absent.Bool());
        EXPECT_EQ(absent.Int() + absent.Size(), 0);
        EXPECT_EQ(absent.Text(), std::nullopt);
        // An absent node has nothing to iterate, so reaching either loop body is a failure.
        for (const Json& element : absent) ADD_FAILURE() << element.View();
        for (const auto& [key, value] : absent.Members()) ADD_FAILURE() << key;
    }
    // A null that is written in the document tests as false, whereas "zero" counts as there
    // although its value is 0.
    EXPECT_FALSE(node["none"]);
    EXPECT_TRUE(node.Has("zero"));
}

TEST(Json, ObjectsKeepTheirOrderAndListsTheirNulls) {
    std::string seen;
    for (const auto& [key, value] : Json::Parse(R"({"z":1,"a":{"b":2},"k":"v"})").Members())
        seen += std::string(key) + value.ToCompact();
    EXPECT_EQ(seen, R"(z1a{"b":2}k"v")");

    std::vector<Json> kept;
    // The parsed document is a temporary here, so the list and the copied elements have to keep
    // its data alive themselves.
    for (const Json& element : Json::Parse("{\"list\":[1,null,3]}")["list"]) kept.push_back(element);
    ASSERT_EQ(kept.size(), 3u);
    // The null keeps its place in the list, so 3 stays at index 2.
    EXPECT_FALSE(kept[1]);
    EXPECT_EQ(kept[2].Int(), 3);  // the parsed document no longer exists

    // An empty array also passes as an object, but an empty object does not pass as an array.
    EXPECT_TRUE(Json::Parse("[]").IsObject());
    EXPECT_FALSE(Json::Parse("[1]").IsObject());
    EXPECT_FALSE(Json::Parse("{}").IsArray());
}

TEST(Json, TheLastOfEqualKeysCountsInSmallAndLargeObjects) {
    // With size 3 the text is {"k0":0,"k1":1,"k2":2,"k1":"last"}, and "k1" must give "last". The
    // run with 1000 keys guards against a lookup that behaves differently once objects grow.
    for (const int size : {3, 1000}) {
        std::string text = "{";
        for (int i = 0; i < size; ++i) text += "\"k" + std::to_string(i) + "\":" + std::to_string(i) + ",";
        const Json node = Json::Parse(text + "\"k1\":\"last\"}");
        EXPECT_EQ(node["k1"].View(), "last");
        EXPECT_EQ(node["k" + std::to_string(size - 1)].Int(), size - 1);
        // "k" begins every key but equals none, so a comparison by prefix would show up here.
        EXPECT_FALSE(node["k"]);
    }
}

TEST(Json, MalformedTextIsAnError) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes, at which a plain literal would end when turned into a
    // string. The last two cases nest a million arrays; the final one is balanced, so it is the
    // depth itself that must raise an error and not exhaust the stack.
    const std::string cases[] = {"",
                                 "12",
                                 "\"text\"",
                                 "null",
                                 "<html>",
                                 "{\"a\":1",
                                 "[1,]",
                                 "[1] 2",
                                 "{a:1}",
                                 "[01]",
                                 "[-]",
                                 "[\"\x01\"]",
                                 "[\"\\ud800\"]",
                                 "[\"\xC3\x28\"]",
                                 "[\"\xED\xA0\x80\"]",
                                 "[1]\0[2]"s,
                                 "[\"a\0b\"]"s,
                                 std::string(1000000, '['),
                                 std::string(1000000, '[') + std::string(1000000, ']')};
    for (const std::string& text : cases) EXPECT_THROW(Json::Parse(text), JsonError) << text.substr(0, 20);
}

TEST(Json, LongNumbersStayWhole) {
    // 300 nines are far too many for Int but still below the largest double, about 1.8e308, and
    // are written back digit for digit. 1e999 lies above that limit and is an error, while the
    // tiny 1e-99999 is kept.
    const std::string digits(300, '9');
    const Json node = Json::Parse("[" + digits + ",1e-99999,-0]");
    EXPECT_EQ(node[0].Int(), 0);
    EXPECT_EQ(node.ToCompact(), "[" + digits + ",1e-99999,-0]");
    EXPECT_THROW(Json::Parse("[1e999]"), JsonError);
}

TEST(JsonWriter, WritesCompactAndIndented) {
    for (const auto layout : {JsonWriter::Compact, JsonWriter::Indented}) {
        JsonWriter writer(layout);
        writer.BeginObject().Member("id", 7).Member("name", "Zoë \"\\\n\x01").Member("on", true);
        writer.Key("list").BeginArray().Value(1.5f).Value(0.1).Null().BeginArray().EndArray().EndArray();
        // Output must stay valid JSON: the stray byte becomes U+FFFD, and infinity, which JSON
        // cannot express, becomes null.
        writer.Member("bad", "a\xFFz").Member("none", std::numeric_limits<double>::infinity()).EndObject();
        const std::string compact =
            "{\"id\":7,\"name\":\"Zoë \\\"\\\\\\n\\u0001\",\"on\":true,"
            "\"list\":[1.5,0.1,null,[]],\"bad\":\"a\uFFFDz\",\"none\":null}";
        // Parsing and writing compactly again removes the layout, so one expected text serves both
        // runs.
        EXPECT_EQ(Json::Parse(writer.Text()).ToCompact(), compact);
        EXPECT_EQ(writer.Text() == compact, layout == JsonWriter::Compact);
    }
    EXPECT_EQ(
        Json::Parse(R"({"a":[1,{}],"b":{"c":"d"}})").ToIndented(),
        "{\n    \"a\": [\n        1,\n        {}\n    ],\n    \"b\": {\n        \"c\": \"d\"\n    }\n}");
}

TEST(JsonWriter, RefusesWhatIsNoJson) {
    // In turn: a value in an object without a key, a key in an array, the wrong closing call, a
    // second top-level value, and reading the text while an array is still open.
    EXPECT_THROW(JsonWriter().BeginObject().Value(1), engine::Fault);
    EXPECT_THROW(JsonWriter().BeginArray().Key("a"), engine::Fault);
    EXPECT_THROW(JsonWriter().BeginArray().EndObject(), engine::Fault);
    EXPECT_THROW(JsonWriter().Value(1).Value(2), engine::Fault);
    EXPECT_THROW(JsonWriter().BeginArray().Text(), engine::Fault);
}

}  // namespace

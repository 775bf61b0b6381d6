/*
 * Checks how records are filled from JSON and compact text, and also seeded hashes, lines across
 * grid cells and boxes. For the tables, each JSON element yields an ID, the table finds or creates
 * the record with that ID, and the record's own UpdateFromJSON reads the fields. The JSONTraits
 * specializations tell the serializer how a type is identified and when a new record may be made.
 * The two small record types here exist to make these steps visible.
 */
#include "foundation/records/DataString.h"
#include "foundation/records/HashFunction.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/tiles/BoundingBox.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <array>

namespace {

// Filled from text such as "3|Gnash". Read counts the updates, which shows whether a record was
// reused or made anew.
struct Orc : IJSONSerializableInt, IJSONSerializable {
    int32_t ID = 0, Read = 0;
    std::string Name{};
    void SetID(int32_t id) override { ID = id; }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions&) override {
        ++Read;
        DataString text(node.TextOr(""), '|');
        // NextInt and NextString move through the text, so their order must match the order of the
        // fields.
        ID = text.NextInt();
        Name = text.NextString();
    }
};
struct Event : IJSONSerializable {
    std::string Name{};
    void UpdateFromJSON(const engine::Json& node, const JSONOptions&) override {
        // Falls back to the present name, so an update without "n" leaves it unchanged.
        Name = node["n"].TextOr(Name);
    }
};

}  // namespace
// A specialization has to stand in a namespace enclosing its template, so the unnamed namespace is
// closed around these. They must also precede the first use of the tables.
template <>
struct JSONTraits<Orc> : ShortIDTraits {};
template <>
struct JSONTraits<Event> : PlainTraits {
    // An element without this field may update a known record but does not create a new one.
    static constexpr const char* FieldForNew = "n";
};
namespace {

engine::Json Parse(const char* text) { return engine::Json::Parse(text); }

// Lists the IDs in the table's own order, so comparisons check the order as well as the contents.
template <class T>
std::string Ids(const RecordTable<T>& table) {
    std::string ids;
    for (const auto& [id, record] : table) ids += std::to_string(id) + " ";
    return ids;
}

TEST(Records, TablesAreUpdatedInPlaceAndCleanedOnlyWhenAsked) {
    RecordTable<Orc> table;
    // One entry is returned per element, here three, though ID 3 comes twice and the table holds
    // two records.
    EXPECT_EQ(JSONSerializable::UpdateFromJSON(table, Parse(R"(["3|Gnash","1|Snag","3|Gnash II"])")).size(),
              3u);
    const auto gnash = table[3];
    EXPECT_EQ(gnash->Read, 2);
    // Without "remove", record 1 stays although it is not mentioned. Record 3 is changed in place,
    // so the pointer taken earlier sees the new name.
    JSONSerializable::UpdateFromJSON(table, Parse(R"(["3|Old Gnash","9|New"])"));
    EXPECT_EQ(Ids(table), "3 1 9 ");
    EXPECT_EQ(gnash->Name, "Old Gnash");
    // An absent node is not an empty list: even with "remove" it must not clear the table.
    JSONSerializable::UpdateFromJSON(table, Parse("{}")["absent"], {"remove"});
    EXPECT_EQ(Ids(table), "3 1 9 ");
    JSONSerializable::UpdateFromJSON(table, Parse(R"(["9|New"])"), {"remove"});
    EXPECT_EQ(Ids(table), "9 ");
    // UpdateFromJSONKeys expects an object. Given a text or an array it leaves the table alone,
    // despite "remove".
    for (const char* wrong : {R"({"a":"none"})", R"({"a":["9|New"]})"})
        JSONSerializable::UpdateFromJSONKeys(table, Parse(wrong)["a"], {"remove"});
    EXPECT_EQ(Ids(table), "9 ");
    JSONSerializable::UpdateFromJSONKeys(table, Parse(R"({"7":"7|Key"})"), {"remove"});
    EXPECT_EQ(Ids(table), "7 ");
    EXPECT_THROW(JSONSerializable::UpdateFromJSON(table, Parse(R"({"a":5})")["a"]), engine::Fault);
}

TEST(Records, ElementsAfterAnUnreadableOneAreRead) {
    // Three elements fail in the table below and two in the list.
    ExpectedLog::AllowExceptions(5);
    RecordTable<Orc> table;
    const auto updated =
        JSONSerializable::UpdateFromJSON(table, Parse(R"(["1|A","x|B",null,"99999999999|C","4|D"])"));
    EXPECT_EQ(Ids(table), "1 4 ");
    EXPECT_EQ(updated.size(), 2u);
    // Unlike a table, the list keeps a place for elements that fail. "7" has no name field, so
    // reading stops there, but its ID was already set.
    const auto list = JSONSerializable::ListFromJSON<Orc>(Parse(R"(["1|A","7","x|B"])"));
    ASSERT_EQ(list.size(), 3u);
    EXPECT_EQ(list[1]->ID, 7);
}

TEST(Records, ANewRecordMayNeedAField) {
    TextRecordTable<Event> events;
    JSONSerializable::UpdateFromJSON_String(events, Parse(R"([{"ID":"e1"},{"ID":"e2","n":"Hunt"}])"));
    EXPECT_EQ(events.size(), 1u);
    EXPECT_EQ(JSONSerializable::UpdateFromJSON_String(events, Parse(R"([{"ID":"e2"}])")).size(), 1u);
    EXPECT_EQ(events["e2"]->Name, "Hunt");
}

TEST(Records, CompactTextsAreReadFieldByField) {
    DataString text("a||b", '|');
    EXPECT_EQ(text.NextString(), "a");
    // The empty field between the two bars reads as 0 and still uses up its place.
    EXPECT_EQ(text.NextInt(), 0);
    EXPECT_EQ(text.NextString(), "b");
    EXPECT_TRUE(text.AtEnd());
    EXPECT_THROW(text.NextString(), engine::Fault);
    EXPECT_EQ(GetPartString(Parse(R"(["12|orc|3"])")[0], 1), "orc");
}

TEST(Records, SeededHashesAreTheSameEverywhere) {
    const XXHash hash(0), seeded(3843240);
    const auto bytes = [](std::string_view text) {
        return std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    };
    EXPECT_EQ(hash.GetHash(bytes("")), 0x02CC5D05u);
    EXPECT_EQ(hash.GetHash(bytes("a")), 0x550D7456u);
    EXPECT_EQ(hash.GetHash(bytes("Nobody inspects the spammish repetition")), 0xE2293B2Fu);
    // The overloads for one and two numbers must agree with the one for arrays, or equal inputs
    // would hash differently.
    EXPECT_EQ(seeded.GetHash(7), seeded.GetHash(std::array{7}));
    EXPECT_EQ(seeded.GetHash(7, 8), seeded.GetHash(std::array{7, 8}));
    for (int i = 0; i < 100; ++i) {
        // The upper bound is excluded, so values run from -3 to 3. An empty range gives its lower
        // bound.
        const int value = seeded.RangeInt(-3, 4, i);
        EXPECT_TRUE(value >= -3 && value < 4);
        EXPECT_EQ(seeded.RangeInt(5, 5, i), 5);
        EXPECT_TRUE(seeded.Range(-1.f, 1.f, i, 2) <= 1.f);
    }
}

TEST(Records, LinesOfSightTouchEveryCellBetween) {
    struct Walk : LineOfFireChecker {
        std::string Cells{};
        int Blocked = 0;
        bool IsBlocked(const Coordinate& cell, bool isStart, bool isEnd) override {
            Cells += cell.ToString() + " ";
            // The short circuit means only cells between the ends use up Blocked, so the first
            // Blocked inner cells are obstacles.
            return !isStart && !isEnd && Blocked-- > 0;
        }
    };
    // Towards (2,1) the line is at height 0.5 when x is 1, exactly between two cells, so both 1,0
    // and 1,1 are visited. A pure diagonal passes from corner to corner without side cells.
    for (const auto& [end, cells] : {std::pair(Coordinate(2, 2), "0,0 1,1 2,2 "),
                                     {Coordinate(3, 1), "0,0 1,0 2,1 3,1 "},
                                     {Coordinate(2, 1), "0,0 1,0 1,1 2,1 "},
                                     {Coordinate(0, 0), "0,0 "}}) {
        Walk walk;
        EXPECT_TRUE(Coordinates::Line({0, 0}, end, walk));
        EXPECT_EQ(walk.Cells, cells);
    }
    Walk blocked;
    blocked.Blocked = 2;
    EXPECT_FALSE(Coordinates::Line({0, 0}, {5, 0}, blocked, 1));
    // The walk before counted this down, so it is set again. The last argument is the number of
    // obstacles tolerated: two are too many for 1 but not for 2.
    blocked.Blocked = 2;
    EXPECT_TRUE(Coordinates::Line({0, 0}, {5, 0}, blocked, 2));
    EXPECT_EQ(Coordinate("3,-1"), Coordinate(3, -1));
    EXPECT_FALSE(Coordinate::IsCoordinate("3,-1"));
    EXPECT_THROW(Coordinate("3"), engine::Fault);
    EXPECT_EQ(Coordinate(2, 2).AddMoves({1, 1, 8}), Coordinate(3, 3));
}

TEST(Records, BoxesTouchAtTheirCorners) {
    // The boxes share only the corner 3,3, which makes them adjacent but not intersecting.
    BoundingBox a(Coordinate(0, 0), Coordinate(3, 3)), b(Parse("[3,3,5,5]"));
    EXPECT_FALSE(a.Intersection(b));
    EXPECT_TRUE(a.Adjacent(b));
    // Three numbers instead of four are logged and ignored, so the box keeps its MinX of 3 and
    // does not take 1.
    b.UpdateFromJSON(Parse("[1,2,3]"));
    EXPECT_EQ(b.MinX, 3);
    EXPECT_TRUE(ExpectedLog::Has("Trying to read BoundingBox from invalid JSON"));
}

}  // namespace

/*
 * Checks a map that iterates in the order in which keys were added. Changing a value keeps its
 * place, while removing a key and adding it again moves it to the end. Copies are independent, and
 * entries keep their address as the map grows.
 */
#include "engine/data/OrderedMap.h"

#include <gtest/gtest.h>

#include <memory>

using engine::OrderedMap;

namespace {

// Joins keys and values in iteration order, so one comparison covers content and order.
std::string Written(const OrderedMap<std::string, int>& map) {
    std::string text;
    for (const auto& [key, value] : map) text += key + std::to_string(value) + " ";
    return text;
}

TEST(OrderedMap, ANewKeyComesLastAndAChangedValueKeepsItsPlace) {
    OrderedMap<std::string, int> map{{"z", 1}, {"a", 2}, {"m", 3}};
    map["z"] = 9;
    map.Set("b", 4);
    EXPECT_EQ(Written(map), "z9 a2 m3 b4 ");
    EXPECT_TRUE(map.Remove("a"));
    EXPECT_FALSE(map.Remove("a"));
    map["a"] = 5;
    EXPECT_EQ(Written(map), "z9 m3 b4 a5 ");
    map.RemoveIf([](const std::string& key, int value) { return key == "z" || value == 4; });
    EXPECT_EQ(Written(map), "m3 a5 ");
    EXPECT_EQ(map.Get("z", 7), 7);
}

TEST(OrderedMap, ChangingACopyLeavesTheOriginalAlone) {
    OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}};
    OrderedMap<std::string, int> copy = map;
    copy["a"] = 5;
    map.Clear();
    map = copy;
    // The map was assigned from this copy, so removing "a" here must not reach it.
    copy.Remove("a");
    OrderedMap<std::string, int> moved = std::move(copy);
    EXPECT_EQ(Written(map), "a5 b2 ");
    EXPECT_EQ(Written(moved), "b2 ");
    EXPECT_FALSE(moved.Has("a"));
}

TEST(OrderedMap, EntriesStayWhereTheyAre) {
    OrderedMap<int, std::unique_ptr<int>> map;
    // This reference has to survive the 9,999 insertions that follow; if entries moved, the
    // assignment after them would write to freed memory.
    std::unique_ptr<int>& first = map[0];
    for (int i = 1; i < 10000; ++i) map[i] = std::make_unique<int>(i);
    first = std::make_unique<int>(7);
    EXPECT_EQ(**map.Find(0), 7);
    EXPECT_EQ(**map.Find(9999), 9999);
}

}  // namespace

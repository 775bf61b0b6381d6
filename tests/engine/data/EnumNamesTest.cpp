/*
 * Checks how ENUM_NAMES links enum values to text, for an enum class with a gap in its numbers and
 * for a plain enum nested in a struct.
 */
#include "engine/data/EnumNames.h"

#include <gtest/gtest.h>

#include <vector>

namespace game {

enum class Element { Fire, Holy = 3, Ice };
ENUM_NAMES(Element, Fire, Holy, Ice)

struct Loader {
    enum Status { Waiting, Ready };
};
ENUM_NAMES(Loader::Status, Waiting, Ready)

TEST(EnumNames, TextsBecomeValues) {
    struct Case {
        const char* Text;
        Element Any, Exact;
    };
    // Ice is the fallback, so Ice in a column means no match there. "1" fails even as a number,
    // since it lies in the gap between Fire = 0 and Holy = 3.
    const Case cases[] = {{"Holy", Element::Holy, Element::Holy}, {"hOLY", Element::Holy, Element::Ice},
                          {"0", Element::Fire, Element::Ice},     {"1", Element::Ice, Element::Ice},
                          {"3x", Element::Ice, Element::Ice},     {"", Element::Ice, Element::Ice}};
    for (const auto& [text, any, exact] : cases) {
        EXPECT_EQ(engine::EnumFromText(text, Element::Ice), any) << text;
        EXPECT_EQ(engine::EnumFromName(text, Element::Ice), exact) << text;
    }
}

TEST(EnumNames, ValuesHaveNames) {
    EXPECT_EQ(engine::EnumName(Element::Holy), "Holy");
    // A value without a name is written as its number.
    EXPECT_EQ(engine::EnumName(static_cast<Element>(9)), "9");
    EXPECT_EQ(fmt::format("{} {:>6}", Loader::Ready, Element::Ice), "Ready    Ice");
    const auto values = engine::EnumValues<Element>();
    EXPECT_EQ(std::vector(values.begin(), values.end()),
              (std::vector{Element::Fire, Element::Holy, Element::Ice}));
}

}  // namespace game

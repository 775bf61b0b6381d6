/*
 * Checks MD5 digests and Base64 text against known results, among them empty input, UTF-8 text and
 * lengths that need padding.
 */
#include "engine/data/Base64.h"
#include "engine/data/Digest.h"

#include <gtest/gtest.h>

TEST(Digest, Md5IsLowerCaseHex) {
    EXPECT_EQ(engine::Md5Hex(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(engine::Md5Hex("Zoë"), "fb44af73417cf03c023d098e7f07c114");
}

TEST(Digest, Base64FillsItsLastGroup) {
    for (const auto& [bytes, text] : {std::pair("", ""), {"a", "YQ=="}, {"ab", "YWI="}, {"ab\xff", "YWL/"}})
        EXPECT_EQ(engine::Base64(bytes), text);
}

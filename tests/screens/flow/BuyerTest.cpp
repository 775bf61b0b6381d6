/*
 * Runs Buyer with the seeds 1 to 5, as Range leaves out its end, and once more with a seed from
 * the environment; an empty string from Play is a pass.
 */
#include "screens/flow/Buyer.h"

#include <cstdlib>

namespace {

class RandomBuyer : public testing::TestWithParam<uint32_t> {};

TEST_P(RandomBuyer, HasTheSameBooksAsTheServer) { EXPECT_EQ(Buyer(GetParam()).Play(100), ""); }
INSTANTIATE_TEST_SUITE_P(Seeds, RandomBuyer, testing::Range(1U, 6U));

// scripts/buyer runs this test with any number of seeds.
TEST(RandomBuyerOfYours, HasTheSameBooksAsTheServer) {
    const char* seed = std::getenv("BUYER_SEED");
    if (!seed) GTEST_SKIP() << "no seed is given";
    EXPECT_EQ(Buyer(static_cast<uint32_t>(std::stoul(seed))).Play(150), "");
}

}  // namespace

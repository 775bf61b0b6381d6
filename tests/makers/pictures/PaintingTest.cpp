/*
 * Encodes a painted sky with at most 256 colours, reads it back and checks that it is far smaller
 * than a plain PNG and still looks the same. Likeness is judged on means of blocks, in display
 * values.
 */
#include "common/Noise.h"
#include "common/Painting.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <set>

// A sky with clouds: banding shows first on soft slopes of colour.
TEST(PaintingTest, PaintingsWith256ColoursLookLikeTheOriginal) {
    constexpr int size = 160, block = 8;
    art::Canvas sky(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float cloud = art::Rough(glm::vec2(x, y) / 40.0f, 1);
            // The weight grows from 0 in the top row, which stays plain blue, to the full cloud
            // near the bottom, so the colours change slowly everywhere.
            sky.At(x, y) = {art::Mix({0.02f, 0.1f, 0.4f}, {0.9f, 0.6f, 0.3f}, cloud * float(y) / size), 1};
        }
    const OwnFolder folder;
    const std::filesystem::path file = folder / "painting.png";
    const std::string bytes = art::EncodePainting(sky);
    art::WriteIfChanged(file, bytes);
    const art::Canvas read = art::ReadPng(file);
    // The comparison below relies on equal sizes, so a wrong one ends the test here.
    ASSERT_EQ(read.Width, size);
    std::set<std::tuple<float, float, float>> colours;
    for (const glm::vec4& pixel : read.Pixels) colours.emplace(pixel.x, pixel.y, pixel.z);
    EXPECT_LE(colours.size(), 256u);
    EXPECT_LT(bytes.size(), art::EncodePng(sky).size() / 2);

    // Compares means of 8 x 8 pixels, since dithering changes single pixels.
    const art::Canvas far = read.Shrunk(size / block, size / block),
                      wanted = sky.Shrunk(size / block, size / block);
    for (size_t i = 0; i < far.Pixels.size(); ++i)
        for (int c = 0; c < 3; ++c)
            EXPECT_NEAR(art::ToDisplay(far.Pixels[i][c]), art::ToDisplay(wanted.Pixels[i][c]), 2.5f / 255);
}

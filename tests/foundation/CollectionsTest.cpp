/*
 * Exercises the ring lists, the heap, texture resizing and event subscription through small
 * literal data. Each test builds its own containers and checks both normal results and refusals,
 * which arrive as engine::Fault. The subscriber test creates engine objects, so it resets the
 * shared world as its last step.
 */
#include "engine/core/World.h"
#include "engine/render/Texture.h"
#include "foundation/collections/BinaryHeap.h"
#include "foundation/collections/CircularLinkedList.h"
#include "foundation/collections/CircularList.h"
#include "foundation/events/SubscribeHandler.h"
#include "foundation/pictures/TextureScale.h"

#include <gtest/gtest.h>

namespace {

enum class Quality { Low, Medium, High };
ENUM_NAMES(Quality, Low, Medium, High)

TEST(Collections, AnOptionStepsThroughItsValuesInACircle) {
    // The listed value is left out, so the ring is Low, High and then Low again.
    auto ring = CircularList<Quality>::CreateFromEnum({Quality::Medium});
    EXPECT_EQ(ring.Get(Quality::Low)->Next->Value, Quality::High);
    EXPECT_EQ(ring.Get(Quality::High)->Next->Value, Quality::Low);
    EXPECT_EQ(ring.Get(Quality::Medium), nullptr);
    // Low is already present. A second one at the tail would make Head()->Prev Low instead of
    // High.
    ring.Add(Quality::Low);
    EXPECT_EQ(ring.Head()->Prev->Value, Quality::High);
}

TEST(Collections, ARingTakesItemsOnlyBesideItsOwnNodes) {
    CircularLinkedList<char> ring{'a', 'b', 'c'};
    ring.AddAfter(ring.Tail(), 'd');
    ring.AddBefore(ring.Head(), 'z');
    ring.AddAfterItem('a', 'x');
    EXPECT_EQ(ring.Items(), (std::vector{'z', 'a', 'x', 'b', 'c', 'd'}));
    EXPECT_EQ(ring.ItemsReversed().front(), 'd');
    ring.RemoveHead();
    ring.RemoveTail();
    EXPECT_EQ(ring.Tail()->Next->Value, 'a');
    CircularLinkedList<char> other{'q'};
    // A node of another ring is refused, as linking to it would tangle the two rings.
    EXPECT_THROW(ring.AddAfter(other.Head(), 'r'), engine::Fault);
    EXPECT_TRUE(other.Remove('q'));
    EXPECT_TRUE(other.Items().empty());
}

TEST(Collections, AHeapGivesTheLeastFirst) {
    BinaryHeap<int> heap(std::vector{5, 3, 8, 1}, 4);
    heap.Add(4);
    EXPECT_TRUE(heap.Contains(8));
    // Removes a given item, whereas Remove() without an argument takes the least one.
    EXPECT_TRUE(heap.Remove(4));
    for (const int least : {1, 3, 5, 8}) EXPECT_EQ(heap.Remove(), least);
    EXPECT_THROW(heap.Remove(), engine::Fault);
}

TEST(Collections, TexturesAreResizedByPointAndSmoothly) {
    engine::Texture texture(4, 4);
    std::vector<engine::Color> pixels;
    for (int i = 0; i < 16; ++i)
        pixels.push_back({static_cast<float>(i % 4) / 3, static_cast<float>(i / 4) / 3, 0, 1});
    texture.SetPixels(pixels);
    TextureScale::Point(texture, 2, 2);
    EXPECT_NEAR(texture.GetPixels()[3].R, 2.f / 3, 0.01f);
    TextureScale::Bilinear(texture, 1, 50);  // the last rows must not read past the end of the picture
    // Works on the 1 by 50 picture left by the line above, since resizing changes the texture in
    // place.
    TextureScale::Bilinear(texture, 3, 3);
    EXPECT_EQ(texture.Width(), 3);
}

TEST(Collections, SubscribersKeepTheirPlaceAndDestroyedOnesAreNotCalled) {
    using engine::Object;
    struct Listener : engine::Component {};
    SubscribeHandler<int> handler;
    Object &a = Object::Create("a"), &b = Object::Create("b");
    auto &first = a.Add<Listener>(), &second = b.Add<Listener>();
    std::string heard;
    handler.Subscribe(first, [&](int) { heard += "old "; });
    handler.Subscribe(second, [&](int n) { heard += "b" + std::to_string(n) + " "; });
    // Subscribing again replaces the callback of first but keeps its place before second, so "old"
    // is never heard.
    handler.Subscribe(first, [&](int n) {
        heard += "a" + std::to_string(n) + " ";
        // Destroys b in the middle of the second Raise, before its turn, so "b2" must not appear.
        if (n == 2) engine::Destroy(b);
    });
    handler.Raise(1);
    handler.Raise(2);
    EXPECT_EQ(heard, "a1 b1 a2 ");
    EXPECT_EQ(handler.GetSubscribers().size(), 1u);
    engine::World::Instance().Reset();
}

}  // namespace

#pragma once
#include <cstdint>
#include <map>

// Cards of packs that did not come with the pack's own answer, but with later news. They are counted when
// they come, and shown to the player once, after the next load of his data.
class LatePacks {
  public:
    using Copies = std::map<int32_t, int32_t>;  // by card

    // Until this time, in unscaled seconds, a lost order that brings a pack may still be carried out.
    void Expect(double until);
    bool MayCome() const;

    static Copies Owned();             // to be noted before a reply that may bring a pack's cards is read
    void Count(const Copies& before);  // after it: counts the cards that the player has not seen arrive
    void Show();                       // turns over what was counted, the rarest last
    void Forget() { _found.clear(); }  // an answer of its own has shown the pack, or none is awaited

  private:
    double _until = 0;
    Copies _found{};
};

/*
 * Lists the sounds of a fight as recipes: hits, swings, voices, steps and a few single events. A
 * hit is put together from a weapon's side and a body's side, so a new entry in either table
 * yields hits with the whole other table. The recipes run after the list has been returned, so
 * what they need is either copied into them or kept in the static tables. Numbered takes mostly
 * share one recipe; MakeEffect seeds the chance from the name, number included, which makes them
 * differ.
 */
#include "sounds/effects/Effect.h"
#include "sounds/effects/Matter.h"
#include "sounds/kit/Filter.h"

namespace sound {

namespace {

using Making = Samples (*)(Chance&);

// The name becomes a piece of the effect's name. Make is a plain function pointer, so the
// functions in the tables can't capture anything.
struct Named {
    const char* Name;
    Making Make;
};

// The weapon's side of a hit.
const Named Weapons[] = {
    {"sword",
     [](Chance& c) {
         // The swing takes up the first 0.075 seconds or so, and the blow follows. The other
         // weapons keep to this as well, because FightEffects starts the body's sound at 0.075.
         Samples s;
         Mix(s, Whoosh(0.1, 900, 3600, 2600, 0.8, c), 0, 0.35);
         Mix(s, Metal(c.Between(1500, 1900), 0.22, 0.8, c), 0.07, 0.45);
         Mix(s, Puff(3800, 0.8, 0.03, 0.8, c), 0.075);
         return s;
     }},
    {"arrow",
     [](Chance& c) {
         Samples s;
         Mix(s, Whoosh(0.09, 1500, 3000, 2200, 0.9, c), 0, 0.3);
         Mix(s, Wood(c.Between(480, 620), 0.09, 0.9, c), 0.075, 0.9);
         // The shaft trembles.
         Mix(s, Wood(c.Between(150, 180), 0.16, 0.2, c), 0.08, 0.35);
         return s;
     }},
    {"hammer",
     [](Chance& c) {
         Samples s;
         Mix(s, Whoosh(0.11, 200, 900, 600, 0.9, c), 0, 0.4);
         // As strong as FightEffects makes the body, so that the hammer's weight isn't drowned by
         // it.
         Mix(s, Thud(c.Between(62, 76), 0.26, 1, c), 0.075, 1.5);
         Mix(s, Puff(900, 0.6, 0.05, 0.8, c), 0.075);
         return s;
     }},
};

// The body's side of a hit.
const Named Bodies[] = {
    {"metal",
     [](Chance& c) {
         // A body sounds from its very start, without a swing before it; the delay is added in
         // FightEffects.
         Samples s = Metal(c.Between(420, 560), 0.4, 0.9, c);
         Mix(s, Thud(130, 0.1, 0.8, c), 0, 0.7);
         return s;
     }},
    {"leather",
     [](Chance& c) {
         Samples s = Thud(c.Between(150, 185), 0.11, 0.9, c);
         Mix(s, Puff(c.Between(1100, 1500), 0.9, 0.06, 1, c));
         return s;
     }},
    {"human",
     [](Chance& c) {
         Samples s = Thud(c.Between(105, 130), 0.13, 0.8, c);
         Mix(s, Puff(620, 0.7, 0.07, 0.9, c));
         Mix(s, Wet(0.08, 380, 3, c), 0.01, 0.4);
         return s;
     }},
    {"insect",
     [](Chance& c) {
         Samples s = Crackle(0.13, 16, 900, 2800, c);
         Mix(s, Thud(190, 0.07, 0.8, c), 0, 0.6);
         Mix(s, Wet(0.12, 520, 4, c), 0.03, 0.5);
         return s;
     }},
    {"bones",
     [](Chance& c) {
         // Six knocks within 0.16 seconds. The product of two draws gathers them near the start,
         // so that they rattle away instead of keeping a beat.
         Samples s;
         for (int i = 0; i < 6; ++i)
             Mix(s, Wood(c.Between(700, 1700), 0.06, 0.8, c), 0.16 * c.Between(0, 1) * c.Between(0, 1), 0.6);
         Mix(s, Thud(170, 0.07, 0.8, c));
         return s;
     }},
    {"soft",
     [](Chance& c) {
         Samples s = Wet(0.2, 240, 9, c);
         Mix(s, Thud(90, 0.14, 0.7, c));
         return s;
     }},
};

// Four running steps, as a loop of 1.2 seconds.
Effect Walk(const char* name, Making step) {
    // The last value marks a loop, so MakeEffect neither trims nor fades it and the length of 1.2
    // seconds stays.
    return {name, level::Step,
            [step](Chance& c) {
                Samples s;
                // Steps start at 0.01, 0.31, 0.61 and 0.91, so the first step of the next round
                // follows at the same distance. Every second step is weaker, like the other foot,
                // and each is made anew with its own chance.
                for (int i = 0; i < 4; ++i)
                    Mix(s, step(c), 0.01 + 0.3 * i, (i % 2 ? 0.85 : 1) * c.Between(0.9, 1.1));
                return Looped(s, 1.2);
            },
            true};
}

// Several takes of one sound, so that repeated sounds differ.
void AddTakes(std::vector<Effect>& all, const std::string& name, double loudness, int takes,
              const std::function<Samples(Chance&)>& make) {
    // Numbers start at 1: three takes of "swing_sword" are swing_sword_1 to swing_sword_3.
    for (int i = 1; i <= takes; ++i) all.push_back({name + "_" + std::to_string(i), loudness, make});
}

void AddSwings(std::vector<Effect>& all) {
    AddTakes(all, "swing_sword", level::Swing, 3, [](Chance& c) {
        // Length and pitch are drawn from a range, so that the takes differ clearly. The metal
        // below is a mere hint, at 0.06.
        Samples s = Whoosh(c.Between(0.22, 0.28), 500, c.Between(2000, 2700), 900, 0.55, c);
        Mix(s, Metal(2300, 0.2, 0.2, c), 0.08, 0.06);
        return s;
    });
    AddTakes(all, "swing_hammer", level::Swing, 3,
             [](Chance& c) { return Whoosh(c.Between(0.34, 0.42), 160, c.Between(600, 800), 260, 0.6, c); });
    AddTakes(all, "swing_claw", level::Swing, 3, [](Chance& c) {
        // Three claws, 0.028 seconds apart, each with its own pitch.
        Samples s;
        for (int i = 0; i < 3; ++i)
            Mix(s, Whoosh(0.16, 900, c.Between(2400, 3600), 1500, 0.5, c), 0.028 * i, 0.7);
        return s;
    });
    all.push_back({"shot_bow", level::Swing, [](Chance& c) {
                       // The string is damped by hand: its strength falls evenly from 1 to 0
                       // within 0.14 seconds. Without the maximum the factor would turn negative
                       // afterwards and the string would swell up again.
                       Samples s = Plucks({38}, 0, 1, c);
                       for (size_t i = 0; i < s.size(); ++i)
                           s[i] *= float(std::max(0.0, 1 - double(i) / (0.14 * Rate)));
                       Mix(s, Wood(310, 0.06, 0.7, c), 0, 0.5);
                       Mix(s, Whoosh(0.3, 2600, 1900, 900, 0.15, c), 0.01);
                       return s;
                   }});
    AddTakes(all, "swing_staff", level::Swing, 2, [](Chance& c) {
        Samples s = Whoosh(0.32, 350, 1300, 700, 0.55, c);
        Mix(s, Chimes({74, 81}, 0.05, 0.5, 0.3), 0.1, 0.25);
        return s;
    });
    AddTakes(all, "swing_arm", level::Swing, 2, [](Chance& c) {
        Samples s = Whoosh(c.Between(0.42, 0.5), 120, c.Between(480, 620), 200, 0.6, c);
        Mix(s, Wet(0.35, 320, 14, c), 0.05, 0.5);
        return s;
    });
}

// The lists below fill these fields in order, so the order matters: {0.24, 190, 125, 0.15,
// vowel::Ah} lasts 0.24 seconds and falls from 190 to 125.
struct Cry {
    double Length, From, To, Rough;
    Vowel Mouth;

    Samples Heard(Chance& c) const { return Throat(Length, From, To, Rough, c, Mouth); }
};

// One take for each cry. They differ in vowel, pitch and length, so that they don't sound like one cry again
// and again.
void AddCries(
    std::vector<Effect>& all, const std::string& name, const std::vector<Cry>& cries,
    const std::function<void(Samples&, Chance&)>& after = [](Samples&, Chance&) {}) {
    // The cry and `after` are copied into the function, because the lists given by the callers are
    // gone when it runs. `after` may lay more over the finished cry; by default it adds nothing.
    for (size_t i = 0; i < cries.size(); ++i)
        all.push_back({name + "_" + std::to_string(i + 1), level::Voice, [cry = cries[i], after](Chance& c) {
                           Samples s = cry.Heard(c);
                           after(s, c);
                           return s;
                       }});
}

void AddVoices(std::vector<Effect>& all) {
    using level::Voice;
    AddCries(all, "hurt_human",
             {{0.24, 190, 125, 0.15, vowel::Ah},
              {0.30, 135, 100, 0.3, vowel::Oh},
              {0.17, 235, 195, 0.1, vowel::Eh}});
    AddCries(
        all, "hurt_beast",
        {{0.36, 118, 68, 0.9, vowel::Ah}, {0.45, 78, 52, 1, vowel::Oh}, {0.24, 190, 140, 0.7, vowel::Eh}});
    AddTakes(all, "hurt_bones", Voice, 2, [](Chance& c) {
        // The crackle leads, and the throat lies beneath it at 0.3.
        Samples s = Crackle(0.22, 14, 600, 1700, c);
        Mix(s, Throat(0.25, 210, 150, 1, c), 0, 0.3);
        return s;
    });
    AddTakes(all, "hurt_soft", Voice, 2, [](Chance& c) { return Wet(0.3, 300, 14, c); });
    AddTakes(all, "hurt_insect", Voice, 2, [](Chance& c) {
        Samples s = Crackle(0.2, 24, 1500, 4200, c);
        Mix(s, Throat(c.Between(0.14, 0.2), 520, 340, 0.9, c), 0.01, 0.5);
        return s;
    });
    AddTakes(all, "hurt_wood", Voice, 2, [](Chance& c) {
        Samples s = Wood(c.Between(170, 230), 0.18, 0.9, c);
        Mix(s, Crackle(0.26, 12, 400, 1700, c), 0.01, 0.6);
        return s;
    });
    AddCries(all, "die_human", {{0.6, 200, 85, 0.2, vowel::Ah}, {0.75, 130, 72, 0.4, vowel::Oh}},
             [](Samples& s, Chance& c) {
                 // The body hits the ground at 0.55, before either cry ends, as they last 0.6 and
                 // 0.75 seconds.
                 Mix(s, Thud(85, 0.2, 0.8, c), 0.55, 0.8);
                 Mix(s, Puff(700, 0.7, 0.1, 0.5, c), 0.57);
             });
    AddCries(all, "die_beast", {{0.95, 130, 42, 1, vowel::Oh}, {0.8, 210, 75, 0.8, vowel::Eh}},
             [](Samples& s, Chance& c) { Mix(s, Thud(60, 0.35, 1, c), 0.8, 0.9); });
    AddTakes(all, "die_bones", Voice, 1, [](Chance& c) {
        // Eighteen bones fall within a second. The random factor applies to the time since 0.08,
        // so later bones scatter more: the second falls close to its place, the last anywhere from
        // about 0.65 to 0.93.
        Samples s;
        for (int i = 0; i < 18; ++i)
            Mix(s, Wood(c.Between(500, 1500), 0.07, 0.7, c), 0.08 + 0.75 * i / 18 * c.Between(0.8, 1.2),
                c.Between(0.3, 0.9));
        return s;
    });
    AddTakes(all, "die_soft", Voice, 1, [](Chance& c) {
        Samples s = Wet(0.7, 190, 28, c);
        Mix(s, Thud(70, 0.25, 0.8, c), 0.1);
        return s;
    });
    AddTakes(all, "die_insect", Voice, 1, [](Chance& c) {
        Samples s = Throat(0.5, 560, 190, 1, c);
        // The insect's legs fold, one after the other.
        for (int i = 0; i < 8; ++i)
            Mix(s, Wood(c.Between(1400, 2600), 0.03, 0.8, c), 0.3 + 0.09 * i * c.Between(0.9, 1.1), 0.6);
        // The body drops while the legs still fold, since the last leg follows at around 0.93.
        Mix(s, Thud(110, 0.12, 0.8, c), 0.55, 0.7);
        return s;
    });
    AddTakes(all, "die_wood", Voice, 1, [](Chance& c) {
        Samples s = Throat(0.9, 78, 44, 1, c);
        Mix(s, Crackle(0.9, 34, 300, 1500, c), 0, 0.8);
        // The fall comes just before the voice ends at 0.9, and is the strongest layer.
        Mix(s, Thud(52, 0.5, 1, c), 0.85, 1.2);
        return s;
    });
    AddTakes(all, "die_banner", Voice, 1, [](Chance& c) {
        Samples s = Crackle(0.3, 18, 300, 1500, c);
        Mix(s, Whoosh(0.5, 700, 400, 200, 0.3, c), 0.1);
        Mix(s, Thud(100, 0.2, 0.9, c), 0.5);
        return s;
    });
}

}  // namespace

std::vector<Effect> FightEffects() {
    std::vector<Effect> all;
    // Three weapons, six bodies and three takes give 54 hits, such as hit_sword_metal_1. The
    // functions refer to the entries instead of copying them, which holds because the tables live
    // as long as the program.
    for (const Named& weapon : Weapons)
        for (const Named& body : Bodies)
            AddTakes(all, std::string("hit_") + weapon.Name + "_" + body.Name, level::Hit, 3,
                     [&weapon, &body](Chance& c) {
                         Samples s = weapon.Make(c);
                         // Starts when the weapon strikes, and stronger than it, so that the body
                         // is heard through the blow.
                         Mix(s, body.Make(c), 0.075, 1.5);
                         return s;
                     });
    AddSwings(all);
    AddVoices(all);

    // Walk calls the given function once for each of its four steps, so the draws in it differ
    // from step to step.
    all.push_back(Walk("walk_boots", [](Chance& c) {
        Samples s = Thud(c.Between(115, 135), 0.06, 0.5, c);
        Mix(s, Crackle(0.07, 5, 1200, 3500, c), 0.01, 0.2);
        return s;
    }));
    all.push_back(Walk("walk_armour", [](Chance& c) {
        Samples s = Thud(c.Between(95, 110), 0.08, 0.6, c);
        // Two plates clink just after the foot, kept far weaker so that the thud still carries the
        // step.
        Mix(s, Metal(c.Between(1300, 1900), 0.09, 0.5, c), 0.015, 0.16);
        Mix(s, Metal(c.Between(2100, 2600), 0.07, 0.4, c), 0.05, 0.1);
        return s;
    }));
    all.push_back(Walk("walk_claws", [](Chance& c) {
        Samples s = Thud(c.Between(80, 95), 0.08, 0.6, c);
        // The clicks lie 0.012 seconds apart, close enough to be heard as one foot.
        for (int i = 0; i < 3; ++i) Mix(s, Wood(c.Between(1500, 2300), 0.02, 0.8, c), 0.012 * i, 0.3);
        return s;
    }));
    all.push_back(Walk("walk_bones", [](Chance& c) {
        Samples s = Wood(c.Between(420, 560), 0.05, 0.6, c);
        Mix(s, Wood(c.Between(900, 1300), 0.04, 0.6, c), 0.05, 0.5);
        return s;
    }));
    all.push_back(Walk("walk_insect", [](Chance& c) {
        Samples s;
        // Four light clicks for one step. Even at its latest, the last one starts at 0.216, before
        // the next step at 0.3.
        for (int i = 0; i < 4; ++i)
            Mix(s, Wood(c.Between(1900, 3100), 0.018, 0.8, c), 0.06 * i * c.Between(0.8, 1.2), 0.5);
        return s;
    }));
    all.push_back(Walk("walk_wood", [](Chance& c) {
        Samples s = Thud(c.Between(58, 70), 0.14, 0.8, c);
        Mix(s, Wood(c.Between(210, 280), 0.09, 0.7, c), 0.01, 0.35);
        Mix(s, Crackle(0.12, 8, 1500, 4500, c), 0.03, 0.15);
        return s;
    }));
    all.push_back(Walk("walk_soft", [](Chance& c) { return Wet(0.16, 260, 5, c); }));

    // Each of these has a single take, so its name carries no number.
    const auto add = [&](const char* name, Making make) { all.push_back({name, level::Hit, make}); };
    add("critical", [](Chance& c) {
        Samples s = Thud(58, 0.45, 1, c);
        Mix(s, Metal(700, 0.5, 1, c), 0.01, 0.5);
        Mix(s, Puff(2500, 0.6, 0.08, 1, c));
        return InRoom(s, 0.6, 0.25);
    });
    add("deflect", [](Chance& c) {
        Samples s = Metal(1250, 0.55, 0.9, c);
        Mix(s, Whoosh(0.25, 2800, 3800, 5200, 0.2, c), 0.01, 0.8);
        return s;
    });
    add("explosion", [](Chance& c) {
        // The layers follow each other from blast to debris: the thud at once, the rumble from
        // 0.02 and the crackle from 0.1, which lasts a second.
        Samples s = Thud(48, 0.7, 1, c);
        Mix(s, Puff(500, 0.5, 0.5, 1.5, c));
        Mix(s, Rumble(1.4, 110, c), 0.02, 1.2);
        Mix(s, Crackle(1.0, 30, 300, 2500, c), 0.1, 0.5);
        return s;
    });
    add("charge", [](Chance& c) {
        // Whoosh and rumble run side by side for about a second and a half, and no blow follows
        // them.
        Samples s = Whoosh(1.6, 80, 900, 1500, 0.92, c);
        Mix(s, Rumble(1.5, 90, c), 0, 0.8);
        return s;
    });
    return all;
}

}  // namespace sound

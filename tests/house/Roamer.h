#pragma once
#include "house/RandomPlayer.h"

#include <map>
#include <set>

// A player of a month who goes everywhere: he taps, holds, drags and writes at random, while days pass and
// answers come late. After each story back leads him to the menu, and the menu leads everywhere.
class Roamer : private RandomPlayer {
  public:
    explicit Roamer(uint32_t seed, std::vector<std::string> options = {})
        : RandomPlayer(seed, std::move(options)) {}

    // Gives what went wrong, or nothing; then the folder has a picture and the client's log.
    std::string Play(int stories, const std::filesystem::path& folder);

    // Opens the boxes one by one, and closes each by back, by a tap beside it and by each of its buttons:
    // then what lay below is there again, and the menu is within reach.
    std::string CloseEveryBox(const std::filesystem::path& folder);
    std::string CloseEveryBoxOfAMorning(const std::filesystem::path& folder);
    std::string CloseEveryBoxOfABattle(const std::filesystem::path& folder);

    // Goes to each screen and box, and measures where a finger means their controls. Gives those that are
    // smaller than a fingertip without a neighbour who needs the room.
    std::string MeasureControls(const std::filesystem::path& folder);

    // Taps each control of every screen and box twice within half a second, one of so many parts of them.
    // Gives those with which he has ordered more than with one tap.
    std::string TapEverythingTwice(const std::filesystem::path& folder, size_t part, size_t parts);

    const std::set<std::string>& Seen() const { return _seen; }  // screens and boxes

  private:
    struct Way {
        std::string Button{}, Opens{};
    };
    static const std::vector<Way>& Ways();  // out of the menu
    struct KnownBox {
        std::string Name{}, Way{}, Opens{};
        // What the player's profile has when the game starts; without it the game goes on.
        std::string Finds{};
    };
    static const std::vector<KnownBox>& KnownBoxes();
    std::vector<KnownBox> BoxesOfAMorning() const;
    static const std::vector<KnownBox>& BoxesOfABattle();
    void Win(const std::string& area, const std::string& goal);
    Place GoTo(const KnownBox& box);  // gives what lies below it
    void AdmitAVillager();
    void CloseInEveryWay(const KnownBox& box);
    static const std::vector<const char*>& FurtherScreens();  // below those that the menu leads to
    static bool LeadsOut(const std::string& control);         // of the game or the session
    std::string Possessions();
    void GoBackTo(const std::string& profile);
    void TapTwiceAt(const std::string& way, std::string& faults);
    void Measure(const std::string& place, std::set<std::string>& small);

    void SpendAMonth();
    void StartWith(const std::string& profile);  // after the client's end
    void Act();
    void Tap();
    void Write();
    void LetADayPass();
    void Pass(double seconds);
    Place Observe();

    void ReturnToMenu();
    bool PressBack();  // whether it was lit
    void Answer(const Place& place);
    void OpenEverything();

    std::map<std::string, int> _taps{};  // by control: what the player has not tried yet draws him
    std::set<std::string> _tapped{};     // twice, by kind
    std::set<std::string> _seen{};
};

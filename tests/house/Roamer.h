#pragma once
#include "house/RandomPlayer.h"

#include <map>
#include <set>

// Plays at random for a player who began a month ago: taps, holds, drags and types, while days pass and
// answers come late. After each run of acts it returns to the menu and opens everything there.
class Roamer : private RandomPlayer {
  public:
    explicit Roamer(uint32_t seed, std::vector<std::string> options = {})
        : RandomPlayer(seed, std::move(options)) {}

    // Plays this many runs of acts. Returns what went wrong, or nothing. After a failure the folder has a
    // picture and the client's log.
    std::string Play(int stories, const std::filesystem::path& folder);

    // Opens the boxes one by one, and tries back, a tap beside the box and each of its buttons. If back or
    // the tap closes the box, the screen below has to show. After a button the menu has to be in reach.
    std::string CloseEveryBox(const std::filesystem::path& folder);
    std::string CloseEveryBoxOfAMorning(const std::filesystem::path& folder);
    std::string CloseEveryBoxOfABattle(const std::filesystem::path& folder);

    // Opens each screen and box, and measures the area in which a tap means a control. Returns the controls
    // whose area is smaller than a fingertip although no neighbour or edge limits it.
    std::string MeasureControls(const std::filesystem::path& folder);

    // Taps controls of every screen and box twice within half a second: those of part `part` of `parts`.
    // Returns the controls on which two taps have changed the player's possessions otherwise than a single
    // tap.
    std::string TapEverythingTwice(const std::filesystem::path& folder, size_t part, size_t parts);

    const std::set<std::string>& Seen() const { return _seen; }  // screens and boxes

  private:
    struct Way {
        std::string Button{}, Opens{};
    };
    static const std::vector<Way>& Ways();  // the buttons that lead out of the menu
    struct KnownBox {
        std::string Name{}, Way{}, Opens{};
        // Entries that the profile needs: the client is restarted with them. Empty: the game goes on.
        std::string Finds{};
    };
    static const std::vector<KnownBox>& KnownBoxes();
    std::vector<KnownBox> BoxesOfAMorning() const;
    static const std::vector<KnownBox>& BoxesOfABattle();
    void Win(const std::string& area, const std::string& goal);
    Place GoTo(const KnownBox& box);  // returns the screen below the box
    void AdmitAVillager();
    void CloseInEveryWay(const KnownBox& box);
    static const std::vector<const char*>& FurtherScreens();  // ways to screens behind those of `Ways`
    static bool LeadsOut(const std::string& control);  // whether it ends the session or opens a program
    std::string Possessions();
    void GoBackTo(const std::string& profile);
    void TapTwiceAt(const std::string& way, std::string& faults);
    void Measure(const std::string& place, std::set<std::string>& small);

    void SpendAMonth();
    void StartWith(const std::string& profile);  // restarts a client that was told to quit
    void Act();
    void Tap();
    void Write();
    void LetADayPass();
    void Pass(double seconds);
    Place Observe();

    void ReturnToMenu();
    bool PressBack();  // returns whether the back button was enabled
    void Answer(const Place& place);
    void OpenEverything();

    std::map<std::string, int> _taps{};  // taps by control: the one with the fewest is preferred
    std::set<std::string> _tapped{};     // kinds of controls that were tapped twice
    std::set<std::string> _seen{};
};

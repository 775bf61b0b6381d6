#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <utility>

// A player may have his game open on two devices. What he does on one of them the other does not show, and an
// order that was given there would undo it: it has to load everything anew first. Nothing of it is kept over
// a restart of the server: whoever has several devices loads anew then.
class OtherDevices {
  public:
    // This one knows everything now.
    void NoteLoad(int userID, const std::string& session);
    // A battle goes on whatever else happens, and the other way round.
    enum class Matter { Battle, Goods };
    // This one has changed something.
    void NoteChange(int userID, const std::string& session, Matter matter);
    // Whether it has loaded or changed anything since the server has started.
    bool IsKnown(int userID, const std::string& session) const;
    bool HaveChanged(int userID, const std::string& session, Matter matter) const;

  private:
    struct Changes {
        std::int64_t Number = 0;
        std::map<std::string, std::int64_t> Known{};  // how many of them, by session
    };
    std::map<std::pair<int, Matter>, Changes> _changes{};
};

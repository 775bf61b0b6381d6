#pragma once

#include "names/Things.h"

#include <map>

class Json;

// Everything that cards, the world of the local server, scenes and templates name, and where they name it.
class Wishes {
  public:
    explicit Wishes(const Things& things) : _things(things) {}

    void AddCards(const Json& list);
    void AddWorld(const std::filesystem::path& world, const Json& models);
    // Reads scenes and templates, which name pictures, sounds and models by their folders. `bundle` is the
    // bundle of these files; empty for shipped ones.
    void AddFiles(const std::filesystem::path& folder, const std::string& bundle);

    // A line for each missing thing, with up to three places that name it.
    std::vector<std::string> Missing() const;

  private:
    // Notes that a thing is missing, unless one of `places` has it. `who` says what needs the thing, such as
    // a card, a level or a line of a file.
    void Want(const std::string& kind, const std::string& name, const std::vector<std::string>& places,
              const std::string& who);
    void WantFigure(const std::string& name, const std::string& who);
    void AddLevel(const Json& level, const Json& boards, const std::string& who);
    void AddScene(const Json& steps, const std::string& who);
    // `moves`: what a battle can play or change on the board: parts with stages ("barn"), clips
    // ("barn:collapse"), sounds ("bell").
    void AddMoves(const Json& steps, const Json& moves, const std::string& who);

    const Things& _things;
    std::map<std::string, std::set<std::string>> _missing{};
};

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
    // Authored files name pictures, sounds and models by their places. `bundle` is the one that they lie in,
    // if any.
    void AddFiles(const std::filesystem::path& folder, const std::string& bundle);

    // A line for each missing thing, with the places that name it.
    std::vector<std::string> Missing() const;

  private:
    // The thing is there when one of the places has it.
    void Want(const std::string& kind, const std::string& name, const std::vector<std::string>& places,
              const std::string& who);
    void WantFigure(const std::string& name, const std::string& who);
    void AddLevel(const Json& level, const Json& boards, const std::string& who);
    void AddScene(const Json& steps, const std::string& who);
    // `moves` is what a board can do: "barn" has stages, "barn:collapse" is a clip.
    void AddMoves(const Json& steps, const Json& moves, const std::string& who);

    const Things& _things;
    std::map<std::string, std::set<std::string>> _missing{};
};

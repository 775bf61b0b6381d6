#pragma once
#include "battle/cards/CardList.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct Profile;
struct Request;
struct WorkshopJob;

// The workshop makes cards from other cards, in two places for each player; the second one needs the premium
// account. The parts are taken at once; the result waits until the player claims it.
class Workshop {
  public:
    explicit Workshop(const CardList& cards);

    // The section "craft" for clients.
    Json Section(const Request& request) const;
    // The request "crafting": begins a job, claims its result, finishes it for gems, or makes more of the
    // same.
    Json Act(Request& request) const;

  private:
    struct Recipe {
        std::map<int, int> Parts{};  // number of copies by card
        int Gold = 0, Seconds = 0;
    };
    using Cards = std::vector<int>;
    Recipe RecipeOf(const CardList::Card& card, const Json& recipes) const;
    Json Told(const WorkshopJob& job, std::int64_t now) const;
    const CardList::Card& Known(int card) const;
    int DustOf(const CardList::Card& card) const;

    // These functions take the parts and return the new job; the caller sets the time of its end.
    WorkshopJob Begin(Profile& player, const std::string& type, const Cards& cards) const;
    WorkshopJob Craft(Profile& player, int card) const;
    WorkshopJob Dismantle(Profile& player, const Cards& cards) const;
    WorkshopJob Upgrade(Profile& player, int card) const;

    void Claim(Request& request, const WorkshopJob& job, Json& reply) const;
    void MakeMore(Request& request, WorkshopJob& job) const;

    const CardList& _cards;
    Json _rules{};
    std::map<int, Recipe> _recipes{};  // by the card that is made
};

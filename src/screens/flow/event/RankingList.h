#pragma once
#include "engine/core/Event.h"
#include "foundation/time/GrowingPause.h"
#include "gui/elements/GUIElement.h"
#include "gui/lists/ScrollList.h"

#include <map>
#include <set>
#include <string>

class AwaitedList;
class ServerUser;
class VanePackage;

// A ranking of any length, of players or of clans, that the server holds: the war of the week ("wu", "wc"),
// an event, an area ("AR" and its id). Places are asked for as they scroll into view. The player's own, or
// his clan's, goes into the record that shows it elsewhere.
class RankingList : public GUIElement {
  public:
    float ChunkLoadDelay = 0.25F;  // seconds that places stay in view before they are asked for
    engine::Ref<AwaitedList> Awaited{};

    engine::Event<> UserScoreUpdated{};  // the player's rank and score have been copied into the event
    std::string RemoteListID{};
    std::string ScoreIconSpriteName{};

    int32_t UserRank = -1;   // the player's own place, from 0; -1: none
    bool IsAwaited() const;  // it has been asked for, and nobody knows yet who stands where

    void ShowList();
    void Clear();
    void GoToTop();
    void GoToSelf();

    void DoAwake() override;
    void OnFrame() override;

  private:
    // What one showing has received. A reply finds its own gone once another list is shown, or none.
    struct Places : ScrollList::IBackingList {
        explicit Places(std::string list) : List(std::move(list)) {}
        int GetTotalCount() const override { return Count; }
        ListObject GetItem(int index) override;  // one that is not known yet is made, and filled later
        ServerUser& At(int index);

        const std::string List;
        int32_t Count = 0;
        bool IsShown = false;
        std::map<int, std::shared_ptr<ServerUser>> Rows{};
    };

    void LoadChunk(int chunk);
    void ListScrolled(int first, int last);
    void AskForOldChunks();
    void ShowListReceived(const VanePackage& package);
    void UpdateCurrentUserRanking(int32_t rank, int32_t rankShow);
    void TellRecords(const ServerUser& place) const;
    void RefreshItem(ListItem& item) const;

    engine::Ref<ScrollList> _scrollList{};
    std::shared_ptr<Places> _places{};
    std::set<int> _chunksInView{};
    std::map<int, double> _chunksToLoad{}, _chunksLoaded{};  // since when in view, and when last asked for
    GrowingPause _afterFailure{5, 60};
};

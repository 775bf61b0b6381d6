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
// an event, an area ("AR" and its id). Rows are requested as they scroll into view. The rank of the player or
// his clan is also copied into the record that other screens show.
class RankingList : public GUIElement {
  public:
    float ChunkLoadDelay = 0.25F;  // seconds that rows are in view before they are requested
    engine::Ref<AwaitedList> Awaited{};

    engine::Event<> UserScoreUpdated{};  // raised after each reply; the player's rank and score are then in
                                         // the records that other screens show
    std::string RemoteListID{};
    std::string ScoreIconSpriteName{};

    int32_t UserRank = -1;   // the place of the player or his clan, from 0; -1: none
    bool IsAwaited() const;  // requested, and no reply has come yet

    void ShowList();
    void Clear();
    void GoToTop();
    void GoToSelf();

    void DoAwake() override;
    void OnFrame() override;

  private:
    // The rows of the open list. A late reply for an earlier list is dropped: its rows have gone.
    struct Places : ScrollList::IBackingList {
        explicit Places(std::string list) : List(std::move(list)) {}
        int GetTotalCount() const override { return Count; }
        ListObject GetItem(int index) override;  // if the row is not loaded yet, makes an empty one, which
                                                 // is filled later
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
    // For each chunk of rows: when it came into view, and when it was last requested. After a failure the
    // second time is set back, so that the next request follows after a short pause.
    std::map<int, double> _chunksToLoad{}, _chunksLoaded{};
    GrowingPause _afterFailure{5, 60};
};

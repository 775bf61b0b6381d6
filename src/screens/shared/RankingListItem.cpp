/*
 * Draws one row of a ranking from a user record. The list hands over the record once, and
 * RefreshDisplayObject can then run again whenever its data change. A score of -1 for the ranking
 * means that the data are still on their way, and the row shows a placeholder until then. A UserID
 * below 1 marks the row of a clan, which decides its color, its ID and what a tap opens.
 */
#include "screens/shared/RankingListItem.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/records/HashFunction.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/Neighbours.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

AUTHORED(RankingListItem, ListItem, BackgroundColorDefault, BackgroundColorSelf, BackgroundColorClan,
         LabelRank, LabelName, LabelScore, Background, RankGlow, IncludeClanName);

void RankingListItem::DoSetDisplayObject(const ListObject& object, int) {
    User = object.As<ServerUser>();
    RefreshDisplayObject();
}

void RankingListItem::RefreshDisplayObject() {
    if (!User) return;
    static const XXHash hash(342342349);
    const int32_t shown = User->GetRankShow(RemoteListID);
    // The seed is fixed and the rank is the input, so a row keeps its slight tilt however often it
    // is redrawn.
    Background->Host().Transform().SetLocalAngles({0, 0, hash.Range(-1, 1, User->GetRank(RemoteListID))});
    // Members of a clan have their data from the start, even without a score.
    const bool isLoaded = RemoteListID.empty() || User->GetScore(RemoteListID) != -1;
    Background->SetColor(isLoaded ? BackgroundColor() : BackgroundColorDefault);
    if (RankGlow) {
        RankGlow->Host().SetActive(isLoaded && (shown == 1 || shown == 2));
        // Rank 1 glows at full strength and rank 2 at half; the glow is hidden for all others.
        RankGlow->SetColor(engine::Color(1, 1, 1, shown == 1 ? 1 : 0.5F));
    }
    if (LabelRank) LabelRank->SetText(isLoaded && shown > 0 ? "#" + Util::ToGUI(shown) : "");
    LabelName->SetText(isLoaded ? NameText() : "<size=-30><#AAAAAA>Loading...");
    LabelScore->SetText(isLoaded ? ScoreText() : "");
}

std::string RankingListItem::NameText() const {
    std::string text = Util::Foreign(User->Name);
    if (!IncludeClanName || User->ClanName.empty()) return text;
    // The clan goes on a smaller second line. Without a player's name it has the row to itself, in
    // full size.
    if (!text.empty()) text += "\n<size=-15>  ";
    return text + "<#C3BDB2FF>" + Util::Foreign(User->ClanName);
}

std::string RankingListItem::ScoreText() const {
    const int32_t score = User->GetScore(RemoteListID);
    // A loaded score of 0 also shows as a dash.
    if (score < 1) return "-";
    const std::string icon =
        ScoreIconSpriteName.empty() ? "" : "<sprite name=\"" + ScoreIconSpriteName + "\" color=#FFD636FF>";
    return icon + Util::ToGUI(score);
}

const engine::Color& RankingListItem::BackgroundColor() const {
    if (User->UserID == VaneNetwork::GetUserID()) return BackgroundColorSelf;
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const ServerClan* clan = campaign ? campaign->Clan.get() : nullptr;
    if (!clan || User->ClanID != clan->ClanID) return BackgroundColorDefault;
    // A row of the player's own clan itself is colored like his own row; its other members get the
    // clan's color.
    return User->UserID < 1 ? BackgroundColorSelf : BackgroundColorClan;
}

// Tells the list whether a reloaded row still shows the same player or clan.
int RankingListItem::GetID() const {
    if (!User) return 0;
    return User->UserID > 0 ? User->UserID : User->ClanID;
}

void RankingListItem::Click() {
    if (!User) return;
    // A row with neither ID ignores the tap.
    if (User->UserID > 0)
        Neighbours::Instance().ShowProfile(User->UserID, User->Name);
    else if (User->ClanID > 0)
        Neighbours::Instance().ShowClan(User->ClanID, User->ClanName);
}

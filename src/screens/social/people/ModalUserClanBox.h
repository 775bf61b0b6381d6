#pragma once
#include "engine/core/Routine.h"
#include "gui/boxes/FadingBox.h"
#include "screens/social/clan/ClanCommon.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class CardStatWidget;
class GUIButton;
class ScrollInfinite;
class ServerClan;
class ServerUser;
class VanePackage;
namespace engine {
class Image;
class Json;
class Label;
}  // namespace engine

// A box for profiles, with a page for a player and one for a clan.
class ModalUserClanBox : public FadingBox {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ImagePart = engine::Ref<engine::Image>;
    using ButtonPart = engine::Ref<GUIButton>;
    using UserPointer = std::shared_ptr<ServerUser>;
    using ClanPointer = std::shared_ptr<ServerClan>;
    static engine::Ref<ModalUserClanBox> Instance;

    // ---- the page of a player, set in the layout ----
    Part MainContentUser{}, LoadingUser{};
    LabelPart UserNameLabel{}, UserClanLabel{}, UserRankLabel{}, UserWarScoreLabel{};
    ImagePart UserPortraitImage{}, UserDefenseLevelImage{};
    LabelPart UserStoryCompletion{}, UserStoryChallenges{};
    Part PanelUserCardStats{};
    engine::Ref<CardStatWidget> CardStatTemplate{};  // copied for each rarity, from one star to five
    ButtonPart ButtonMessage{}, ButtonIgnore{};
    Part ImageIgnoreCheckmark{}, ButtonRaidTest{};
    // A subtitle, and beside it the buttons to manage a member of the player's clan or an applicant. To hide
    // them all, hide the subtitle's parent.
    LabelPart UserClanSubtitle{};
    Part UserContentClanApplicant{}, UserContentClanMember{}, ButtonPromote{}, ButtonRemove{};

    // ---- the page of a clan, set in the layout ----
    Part MainContentClan{}, LoadingClan{};
    LabelPart LabelClanName{}, LabelClanWarRank{}, LabelClanProperties{}, LabelClanDescription{};
    engine::Ref<ScrollInfinite> ClanMemberList{};
    ButtonPart ClanMemberListSortButtonAlpha{}, ClanMemberListSortButtonScore{},
        ClanMemberListSortButtonRank{}, ClanMemberListSortButtonLastOn{};
    Part PanelJoinClan{};
    ButtonPart ButtonJoinClan{};
    LabelPart ButtonJoinLabel{};

    // The record needs only its id: the rest of the profile is loaded, unless it is known already.
    void ShowUser(const UserPointer& user);
    void ShowClan(const ClanPointer& clan);
    void ShowClan(int32_t clanID);

    // ---- buttons on a player's page (ModalUserClanBoxUser.cpp, -Member.cpp) ----
    void ClickUserMessage();
    void ClickUserIgnore();
    void ClickUserClan();
    void ClickTestRaid();
    void ClickUserClanApplicantApprove();
    void ClickUserClanApplicantReject();
    void ClickUserClanMemberPromote();
    void ClickUserClanMemberRemove();

    // ---- buttons on a clan's page (ModalUserClanBoxClan.cpp) ----
    void ClickMemberSort(const std::string& by);  // "alpha", "score", "rank", "lastOn"
    void ClickJoinClan();

    void OnBack() override { Hide(); }
    void OnHide() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void DoAwake() override;

  private:
    // The texts shown for a request about a member.
    struct MemberAction {
        const char *Processing, *Title, *Failure;
    };

    engine::Routine OpenUser(UserPointer user);
    engine::Routine OpenClan(ClanPointer clan);
    void TurnTo(const Part& page);
    void Load(const char* type, int32_t id, const Part& page,
              const std::function<void(const engine::Json&)>& read);
    void LoadEnded(const std::shared_ptr<VanePackage>& load, bool isLoaded);
    void CancelLoad();

    void RefreshUser();
    void RefreshCardStats();
    void RefreshContact();
    // Shows the buttons that apply. Returns their subtitle; if it is empty, their panel is hidden.
    std::string OfferManagement();
    void SendMemberAction(const std::shared_ptr<VanePackage>& package, const MemberAction& action);
    void DecideApplication(const char* status, const MemberAction& action);
    void Promote(int32_t user, const std::string& rank);

    void RefreshClan();
    void RefreshJoin();
    void RefreshMembers();

    UserPointer _user{};
    ClanPointer _clan{};
    ClanCommon::MemberOrder _memberSort{};
    std::shared_ptr<VanePackage> _currentUpdatePackage{};  // the unanswered request for a profile
    engine::RoutineHandle _opening{};
    std::vector<engine::Ref<CardStatWidget>> _cardStatWidgets{};  // by rarity, cards with one star first
};

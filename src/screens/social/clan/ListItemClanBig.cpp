/*
 * Draws one clan in the list of found clans and passes its clicks on. `ClickView` opens the clan
 * through `Neighbours`, and `ClickJoin` goes through `PanelClan`, whose instance must therefore
 * exist while such rows are shown. A row without a clan draws nothing and ignores both clicks.
 */
#include "screens/social/clan/ListItemClanBig.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "screens/shared/Neighbours.h"
#include "screens/social/chat/ShownMessage.h"
#include "screens/social/clan/PanelClan.h"

AUTHORED(ListItemClanBig, ListItem, Title, Members, Desc, Rank, ButtonJoin, ClickView, ClickJoin);

namespace {

constexpr int LinesOfRow = 2;

}  // namespace

void ListItemClanBig::DoSetDisplayObject(const ListObject& object, int) {
    Clan = object.As<ServerClan>();
    RefreshDisplayObject();
}

void ListItemClanBig::RefreshDisplayObject() {
    if (!Clan) return;
    Title->SetText(ShownName(Clan->Name));
    Members->SetText(Util::ToGUI(Clan->MemberCount));
    Desc->SetText(ShownText(Clan->Description, LinesOfRow));
    Rank->SetText(ClanCommon::Place(*Clan));
    // Just the `Approve` type reads "Apply". The next line decides separately whether the button
    // can be pressed.
    ButtonJoin->SetLabel(Clan->Invite == ServerClan::InviteType::Approve ? "Apply" : "Join");
    ButtonJoin->SetEnabled(ClanCommon::TakesMembers(*Clan), false);
}

void ListItemClanBig::ClickView() {
    engine::LogInfo("CLICK VIEW");
    if (Clan) Neighbours::Instance().ShowClan(Clan->ClanID, Clan->Name);
}

void ListItemClanBig::ClickJoin() {
    engine::LogInfo("CLICK JOIN");
    if (Clan) PanelClan::Instance->JoinClan(*Clan);
}

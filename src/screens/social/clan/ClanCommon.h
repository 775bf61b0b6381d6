#pragma once
#include "net/package/VanePackage.h"

#include <functional>
#include <string>

class ListItem;
class ServerClan;
class ServerUser;

// What the page of the own clan and the profiles of clans have in common.
namespace ClanCommon {

PackagePointer Request(const char* type, OrderKind kind);
// For a refused request: a banner, with the server's reason where that is meant for the player.
std::function<void(const VanePackage&)> Banner(std::string failure);

bool TakesMembers(const ServerClan& clan);
void Join(const ServerClan& clan, std::function<void()> joined);  // joins or applies; a box shows the answer
std::string Place(const ServerClan& clan);       // the clan's rank in the war: "#7", or "-" if it has none
std::string Properties(const ServerClan& clan);  // members, leader and war score, as rich text

// Lists of members: their rows are RankingListItems.
using MemberOrder = int (*)(const ServerUser&, const ServerUser&);
MemberOrder OrderBy(const std::string& name);  // "alpha", "score", "lastOn", "rank", "level"
void PrepareMember(ListItem& row, MemberOrder order);
// Shows the value that the list is sorted by. In a list sorted by name, the row keeps its score.
void ShowMemberDetail(ListItem& row, MemberOrder order);

}  // namespace ClanCommon

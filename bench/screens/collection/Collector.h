#pragma once
#include "engine/render/RenderTarget.h"
#include "foundation/records/JSONSerializable.h"

#include <functional>

class ServerCampaign;
class ServerCard;

// A player with a collection of any size, and the time that the player's screens take.
namespace collector {

// Makes a player with a fighter, a mage and a rogue, and the hub around them.
ServerCampaign& MakePlayer();
RecordTable<ServerCard> MakeCards(int count);

void Frames(int count);
double Seconds(const std::function<void()>& work);
// Returns the shortest time of several frames, drawing included.
double SecondsOfAFrame(engine::RenderTarget& target);

}  // namespace collector

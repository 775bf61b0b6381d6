#pragma once

class ServerClan;

ServerClan* OwnClan();  // the player's, or none

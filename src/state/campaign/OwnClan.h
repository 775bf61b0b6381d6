#pragma once

class ServerClan;

ServerClan* OwnClan();  // the player's clan; null without one

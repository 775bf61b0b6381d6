#pragma once
#include "engine/core/Event.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// The debug log of the client: lines in named channels, kept for the whole run, which also go to the ordinary
// log. All lines are dropped unless one of two preferences switches the log on.
class PanelDB {
  public:
    static void AddLine(std::string_view cat, std::string_view line);
    static bool IsLogging();
    static void RefreshLogging();  // to be called after a change of these preferences
    static engine::Event<>& LoggingRefreshed();

    static std::vector<std::string> Channels();  // sorted; "iap" and "IAP" are two channels
    static const std::vector<std::string>& Lines(std::string_view cat);
};

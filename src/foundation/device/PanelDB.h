#pragma once
#include "engine/core/Event.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// The debug log of the client: lines in named channels, kept for the whole run. Lines are stored, and shown
// in the log, only while it is switched on by one of two preferences; else they vanish.
class PanelDB {
  public:
    static void AddLine(std::string_view cat, std::string_view line);
    static bool IsLogging();
    static void RefreshLogging();  // after the preferences have changed
    static engine::Event<>& LoggingRefreshed();

    static std::vector<std::string> Channels();  // ascending; "iap" and "IAP" are two
    static const std::vector<std::string>& Lines(std::string_view cat);
};

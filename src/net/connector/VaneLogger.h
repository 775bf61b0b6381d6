#pragma once
#include "engine/net/HttpLog.h"

#include <string>

// Writes the HTTP client's lines into the game's log. If the server wants it, also reports errors.
class VaneLogger : public engine::HttpLog {
  public:
    VaneLogger();
    void Verbose(std::string_view division, std::string_view text) override;
    void Information(std::string_view division, std::string_view text) override;
    void Warning(std::string_view division, std::string_view text) override;
    void Error(std::string_view division, std::string_view text) override;
    void Exception(std::string_view division, std::string_view text, const std::exception* fault) override;

    static void SetLevel(const std::string& word);  // "all", "warn", "error"; anything else writes nothing
    static bool ReportErrors;
};

#pragma once
#include "engine/core/Component.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class XXHash;

// A part of a model that can look in several ways. The battle's hash decides on the look, so that every
// device shows the same one.
class Variance : public engine::Component {
  public:
    std::string ShortID{};
    bool IgnoreInAdmin = false;  // left out of uploaded models; the server can still choose it
    int32_t Offset = 0;          // makes its random choice differ from the choices of other parts
    std::string ForceOption{};   // the option to show instead of a random one; set by code

    virtual int32_t Priority() const { return 0; }  // variances with a higher priority choose first
    virtual void Select(const XXHash& hash) = 0;
    virtual void DisableAll() {}
    virtual bool HasOption(std::string_view /*name*/) const { return false; }
    virtual std::optional<std::vector<std::string>> GetOptions() const { return {}; }

    // Lets every active variance below an object choose: by priority, then in the order of the model.
    static void SelectAll(const engine::Object& model, const XXHash& hash);

  protected:
    int32_t Draw(const XXHash& hash, size_t count) const;  // a number from 0 to below `count`
};

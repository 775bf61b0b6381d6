#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class Variance;
class XXHash;
namespace engine {
class JsonWriter;
}

// Parts of a unit of which the server may choose one by name.
class MeshVarianceGroup : public engine::Component {
  public:
    using Options = std::map<std::string, std::string, std::less<>>;  // by the name of the group

    std::string ShortID{}, GroupName{};
    engine::Ref<engine::Object> DefaultOption{};  // shows when the server chooses nothing

    // Call this before the variances select. The option "horned,plain" shows one of these two parts; "_iron"
    // shows the part that has the look "iron".
    void Process(const Options& options, const XXHash& hash);
    void AddToJSON(engine::JsonWriter& options,
                   const std::string& model) const;  // writes a member of an open JSON object

  private:
    void ShowPartWith(std::string_view look);
    std::vector<Variance*> Variances() const;
};

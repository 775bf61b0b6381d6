#pragma once
#include "foundation/records/JSONSerializable.h"
#include "gui/screens/GUIScreen.h"

class GUICard;
class ScrollInfinite;
class ServerCard;
namespace engine {
class Label;
}

// All cards of the game server's catalogue, and at least one of each kind that is not in it. A tapped card
// also shows in three sizes: as in a box, on the display and in a hand.
class GalleryFaces : public GUIScreen {
  public:
    engine::Ref<ScrollInfinite> List{};
    std::vector<engine::Ref<engine::Object>> Places{};  // each as wide as its card
    engine::Ref<engine::Label> Answer{};                // an error, if the catalogue is missing

    void SwitchUpgraded();
    void PickCard();
    void CastCard();
    void ChooseTags();  // lists the cards that have any of the tags chosen in a box

    void OnShowPre() override;

  private:
    void LoadCatalogue();
    void Fill();
    void ShowLarge(const std::shared_ptr<ServerCard>& card);

    RecordList<ServerCard> _cards{};
    std::vector<engine::Ref<GUICard>> _large{};
    bool _asked = false, _upgraded = false;
};

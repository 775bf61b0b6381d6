#pragma once
#include "engine/core/Component.h"
#include "foundation/records/JSONSerializable.h"

#include <string>

class OutputFolder;
class ServerCard;
namespace engine {
class Image;
class Label;
class TextInput;
}  // namespace engine

// Draws the faces of all cards that the server lists and writes them as pictures, named by their hashes: the
// bundle "cards" is made from them. Single cards are only shown.
class CardTextureCacheGenerator : public engine::Component {
  public:
    std::string AssetPath{};       // folder of the faces
    std::string ExtraImagePath{};  // folder of copies named by the cards' ids; empty: none are made
    // The addresses of a single card (its id is added) and of the whole list. DevelopmentServer fills in the
    // host.
    std::string CardListQueryURI{}, CardListURI{};
    engine::Ref<engine::Label> Label{};      // shows the progress
    bool TestRun = false;                    // draws only the first card
    engine::Ref<engine::Image> TestImage{};  // shows the face that was drawn last
    engine::Ref<engine::TextInput> FieldCardID{};
    engine::Ref<engine::Object> ConfigTemplate{};
    std::string SmallTestImageIds{};  // the ids of single cards: "5,7"
    engine::Ref<engine::Object> SmallTestImagesContainer{};

    void GenerateCardCache();
    void GenerateSingleCard();
    void GenerateSmallCards();
    void ShowInTestImage(const std::string& smallImage);

    void OnCreated() override;

  private:
    using ImageRef = engine::Ref<engine::Image>;
    struct Folders;
    engine::Routine DoGenerateCardCache();
    engine::Routine DoGenerateSingleCard(int32_t id, ImageRef image);
    void MakeAndWriteTexture(const ServerCard& card, const ImageRef& image, const Folders* folders);

    engine::RoutineHandle _run{};
};

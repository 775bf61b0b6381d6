#include "devtools/makers/CardTextureCacheGenerator.h"

#include "cards/face/CardScreenGrabber.h"
#include "devtools/makers/CardListReader.h"
#include "devtools/makers/OutputFolder.h"
#include "devtools/testers/DevelopmentServer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/net/Http.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/text/Util.h"
#include "net/package/Secrets.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

AUTHORED(CardTextureCacheGenerator, Component, AssetPath, ExtraImagePath, CardListQueryURI, CardListURI,
         Label, TestRun, TestImage, FieldCardID, ConfigTemplate, SmallTestImageIds, SmallTestImagesContainer,
         GenerateCardCache, GenerateSingleCard, GenerateSmallCards, ShowInTestImage);

namespace {

// The batch file packs the small copies of the faces into one archive, with `tar`.
constexpr const char *BatchFile = "maketar.bat", *Archive = "cards.tar", *Batch = "tar -cf cards.tar *.png\n";

// Returns 0 for a text that is no whole number.
int32_t IdIn(std::string_view text) { return engine::ParseNumber<int32_t>(text).value_or(0); }

std::string Answer(const engine::HttpReply& reply) {
    engine::LogInfo("WWW: " + MaskSecrets(reply.HasReply() ? reply.Body : reply.Error));
    return reply.IsSuccess() ? reply.Body : "";
}

}  // namespace

struct CardTextureCacheGenerator::Folders {
    std::optional<OutputFolder> Faces{}, Copies{};

    bool Begin(const RecordList<ServerCard>& cards) {
        std::vector<std::string> faces, copies{BatchFile, Archive};
        const auto add = [&](const ServerCard& card) {
            faces.push_back(CardListReader::FaceFile(card));
            copies.push_back(CardListReader::CopyFile(card));
        };
        for (const auto& card : cards) {
            add(*card);
            if (card->HasUpgradeData) add(*CardListReader::Upgraded(*card));
        }
        return Faces->Begin(faces) && (!Copies || Copies->Begin(copies));
    }
};

void CardTextureCacheGenerator::OnCreated() {
    if (ConfigTemplate) engine::Copy(*ConfigTemplate);
}

void CardTextureCacheGenerator::MakeAndWriteTexture(const ServerCard& card, const ImageRef& image,
                                                    const Folders* folders) {
    CardScreenGrabber& grabber = *CardScreenGrabber::Instance;
    const std::shared_ptr<engine::Texture> face = grabber.GetCardTexture(&card);
    grabber.Canv->Host().SetActive(false);
    if (image) image->SetSprite(engine::Sprite::Of(face));
    if (!folders) return;
    const std::string picture = face->ToBitmap().EncodePng();
    bool isWritten = folders->Faces->Write(CardListReader::FaceFile(card), picture);
    if (folders->Copies) isWritten &= folders->Copies->Write(CardListReader::CopyFile(card), picture);
    engine::Check(isWritten, "The face of " + card.Name + " can't be written");
}

// ---- all cards --------------------------------------------------------------------------------------------

void CardTextureCacheGenerator::GenerateCardCache() {
    if (!_run.IsRunning()) _run = StartRoutine(DoGenerateCardCache());
}

engine::Routine CardTextureCacheGenerator::DoGenerateCardCache() {
    Folders folders{.Faces = OutputFolder::Open(AssetPath), .Copies = {}};
    if (!folders.Faces) co_return;
    if (!ExtraImagePath.empty()) {
        folders.Copies = OutputFolder::Open(ExtraImagePath);
        if (!folders.Copies) co_return;
        if (folders.Copies->Path() == folders.Faces->Path())
            co_return OutputFolder::Refuse("faces and copies need a folder each");
    }
    if (!engine::Window::Instance().CanDraw()) co_return OutputFolder::Refuse("nothing can be drawn here");

    engine::LogInfo("GET SERVER CARD INFO");
    const auto call = engine::HttpClient::Shared().Send({.Url = DevelopmentServer::Named(CardListURI)});
    while (!call->IsDone()) co_await engine::NextFrame();
    const std::optional<RecordList<ServerCard>> cards = CardListReader::Read(Answer(call->Reply()));
    if (!cards) co_return OutputFolder::Refuse("the card list can't be read");
    if (!folders.Begin(*cards)) co_return OutputFolder::Refuse("the old faces can't be deleted");

    co_await engine::NextFrame();
    for (size_t i = 0; i < cards->size(); ++i) {
        const ServerCard& card = *(*cards)[i];
        MakeAndWriteTexture(card, TestImage, &folders);
        engine::LogInfo("CARD: " + card.Name + (card.HasUpgradeData ? " True" : " False"));
        if (card.HasUpgradeData) MakeAndWriteTexture(*CardListReader::Upgraded(card), TestImage, &folders);
        if (Label) Label->SetText(fmt::format("{} / {}", i + 1, cards->size()));
        if (TestRun) break;
        co_await engine::NextFrame();
    }
    if (folders.Copies && !folders.Copies->Write(BatchFile, Batch))
        co_return OutputFolder::Refuse("the batch file can't be written");
    engine::LogInfo("DONE");
}

// ---- single cards -----------------------------------------------------------------------------------------

void CardTextureCacheGenerator::GenerateSingleCard() {
    if (const int32_t id = IdIn(FieldCardID->Text()); id > 0)
        StartRoutine(DoGenerateSingleCard(id, TestImage));
}

void CardTextureCacheGenerator::GenerateSmallCards() {
    const std::vector<std::string_view> ids = Util::Split(SmallTestImageIds, ',');
    const auto images = SmallTestImagesContainer->GetAllBelow<engine::Image>(engine::Parts::All);
    for (size_t i = 0; i < ids.size() && i < images.size(); ++i)
        if (const int32_t id = IdIn(ids[i]); id > 0) StartRoutine(DoGenerateSingleCard(id, images[i]));
}

void CardTextureCacheGenerator::ShowInTestImage(const std::string& smallImage) {
    if (const engine::Object* image = SmallTestImagesContainer->Find(smallImage))
        TestImage->SetSprite(image->Get<engine::Image>()->Sprite());
}

engine::Routine CardTextureCacheGenerator::DoGenerateSingleCard(int32_t id, ImageRef image) {
    const std::string address = DevelopmentServer::Named(CardListQueryURI) + "&id=" + std::to_string(id);
    const auto call = engine::HttpClient::Shared().Send({.Url = address});
    while (!call->IsDone()) co_await engine::NextFrame();
    if (const auto card = CardListReader::ReadOne(Answer(call->Reply())))
        MakeAndWriteTexture(*card, image, nullptr);
}

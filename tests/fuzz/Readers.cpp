// Passes damaged replies, bundles and stored files to the code that reads them. Called by libFuzzer in
// scripts/fuzz, otherwise by Main.cpp.
#include "engine/animation/ClipPlayer.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Model.h"
#include "engine/scene/ModelInstance.h"
#include "engine/sound/Sound.h"
#include "foundation/device/SaveObject.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "foundation/tiles/Coordinate.h"
#include "net/chat/ChatMsg.h"
#include "state/battles/ServerGame.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"
#include "state/store/ServerStore.h"
#include "state/war/ServerWar.h"
#include "support/OwnFolder.h"

namespace {

// Builds the state of one player from empty parts and makes it current, so that a reply has
// something to fill. The object stays inactive, and OnCreated is called by hand for the quests.
// The destructor resets the world, so the objects of one reply are gone before the next.
struct Player {
    Player() {
        // Static, so that all inputs of a run share one folder instead of making one each time.
        static const OwnFolder folder;
        engine::SetDataFolder(folder);
        engine::Object& object = engine::Object::Create("Hub");
        object.SetActive(false);
        Hub = &object.Add<Quillvane::GameManager>();
        Hub->ServerRules = std::make_shared<ServerRules>();
        Hub->ServerRecipes = std::make_shared<ServerRecipes>();
        Hub->ServerCampaign = &object.Add<ServerCampaign>();
        Hub->ServerQuests = &object.Add<ServerQuests>();
        Hub->ServerStore = &object.Add<ServerStore>();
        Hub->ServerCrafting = &object.Add<ServerCrafting>();
        Hub->ServerWar = &object.Add<ServerWar>();
        Hub->ServerQuests->OnCreated();
        Hub->MakeCurrent();
    }
    ~Player() { engine::World::Instance().Reset(); }
    Quillvane::GameManager* Hub = nullptr;
};

// Each section gets a Guard call of its own, so that damage in one does not keep the others from
// being read.
void ReadReply(const engine::Json& reply) {
    const Player player;
    Quillvane::GameManager& hub = *player.Hub;
    const auto read = [](auto&& call) { engine::Guard("a section", call); };
    read([&] { hub.ServerRules->UpdateFromJSON(reply["rules"]); });
    read([&] { ServerCard::ReadStandardCards(reply["rules"]["cards_std"]); });
    read([&] { hub.ServerRecipes->UpdateFromJSON(reply["craftcards"]); });
    // The second round reads the same sections into parts that the first has filled already, as
    // when a further reply arrives, and so covers updates as well as first reads.
    for (int i = 0; i < 2; ++i) {
        read([&] { hub.ServerCampaign->UpdateFromJSON(reply["campaign"], false); });
        read([&] { hub.ServerWar->UpdateFromJSON(reply["campaign"]); });
        read([&] { hub.ServerWar->UpdateDefensesFromJSON(reply["defenses"]); });
        read([&] { hub.ServerCampaign->UpdateClan(reply["clan"]); });
        read([&] { hub.ServerQuests->UpdateFromJSONInitial(reply["quest"]); });
        read([&] { hub.ServerStore->UpdateFromJSON(reply["store"]); });
        read([&] { hub.ServerCrafting->UpdateFromJSON(reply["craft"]); });
        read([&] { hub.Battles.ReadGameJSON(reply["game"]); });
        read([&] { JSONSerializable::ListFromJSON<ChatMsg>(reply["msgs"]); });
    }
}

// Catches what derives from std::exception and nothing else, so a crash or a finding of the
// sanitizers still ends the run.
template <class Call>
void Try(Call&& call) {
    try {
        call();
    } catch (const std::exception&) {
        // An exception is a correct answer to a damaged text.
    }
}

// Reads a file of a bundle; false if its kind is unknown.
bool ReadFile(const std::string& bytes) {
    // The kind is told by the first bytes alone. Only the template branch runs inside Try: an
    // exception from the decoders of pictures, models or sounds would leave this function and end
    // the run.
    if (bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8")) {
        engine::Bitmap::Decode(bytes);
    } else if (bytes.starts_with("glTF")) {
        const auto model = engine::Model::Decode(bytes, "fuzz");
        // A null model is a refusal, yet the kind was known, so the result is true and the bytes
        // are not tried as text.
        if (!model) return true;
        engine::Object& figure = engine::AddModel(model);
        auto& player = figure.Add<engine::ClipPlayer>();
        for (const engine::ModelClip& clip : model->Clips) player.Play(clip.Name);
        engine::World::Instance().Reset();
    } else if (bytes.starts_with("OggS")) {
        // This source answers any name with the bytes, so Load("fuzz") reads them as if they came
        // from a bundle. It holds a reference to the caller's string and so has to be removed
        // before that string is gone.
        const int source =
            engine::AddAssetSource([&bytes](std::string_view) { return std::optional(bytes); });
        const auto sound = engine::Sound::Load("fuzz");
        if (!sound->IsLong()) sound->Samples();
        engine::RemoveAssetSource(source);
    } else if (bytes.starts_with('<')) {
        Try([&] { engine::MakeTemplate(engine::ParseNode(bytes, "fuzz")); });
    } else {
        return false;
    }
    return true;
}

// Reads a short text like that in a record's field.
void ReadText(const std::string& text) {
    const auto read = [](auto&& call) { Try(call); };
    read([&] { SaveObject("fuzz", text).GetList<int32_t>("a"); });
    read([&] { SaveObject("fuzz", text).GetDictionary<std::string, int32_t>("b"); });
    read([&] { Coordinate{std::string_view(text)}; });
    read([&] { Util::ToInt(text); });
    read([&] { Util::ToRichText(text, "-10"); });
    read([&] { Util::Foreign(text); });
    read([&] { UtilString::CardText(text); });
    read([&] { UtilString::AllyCardText(text); });
    read([&] { UtilString::BreakText(text, 12, 3, 3, true); });
    read([&] { UtilString::StripTags(text); });
    read([&] { UtilString::FormatPrice(text); });
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    if (ReadFile(text)) return 0;
    // Short texts are read as a field first and then as JSON too; longer ones go straight to the
    // parser.
    if (size < 300) ReadText(text);
    try {
        // Exceptions other than JsonError are not caught here, so one that a reader lets out still
        // ends the run.
        ReadReply(engine::Json::Parse(text));
    } catch (const engine::JsonError&) {
        // The text is no JSON: the exception is the correct answer.
    }
    return 0;
}

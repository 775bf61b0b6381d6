/*
 * A table drives the upload: each row ties a key of the JSON document to a switch of the
 * component, a bundle folder with a file ending, and a function that writes one asset.
 * SendToServer fills in the request, has ReasonAgainst judge its address and login, and then calls
 * Document, which walks the table and writes an array for each kind that is switched on and has
 * assets. The text goes out as the form field "json" of a POST, and LogReply logs the answer when
 * it arrives. The component keeps no state between two uploads.
 */
#include "devtools/makers/DataUploader.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/LevelTemplate.h"
#include "content/AssetBundleManager.h"
#include "devtools/testers/DevelopmentServer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Pattern.h"
#include "engine/net/Http.h"
#include "net/package/Secrets.h"

#include <cstdlib>

AUTHORED(DataUploader, Component, Server, RemoteServer, GameBoards, Obstacles, Models, Music, CardImages,
         SpecialEffects, SendToLocalServer, SendToRemoteServer);

namespace {

using engine::JsonWriter;
using Write = void (*)(JsonWriter& into, const std::string& asset);

// Music, pictures and effects are not loaded for this: the name from the folder's listing is all
// that is sent.
void WriteName(JsonWriter& into, const std::string& asset) {
    into.BeginObject().Member("filename", asset).EndObject();
}

// Leaves out the templates named "default", from which others are copied.
template <class T>
void WriteTemplate(JsonWriter& into, const T* asset) {
    // The pattern covers the whole name in small or capital letters: "Default" is left out,
    // "Default2" is not. It is built once for each type T.
    static const engine::Pattern unused("^(?i)default$");
    // A template that could not be had is null and leaves no entry. The name tested is that of the
    // template's object, not the asset's name from the listing.
    if (asset && !unused.IsIn(asset->Host().Name())) asset->ToJSON(into);
}
void WriteBoard(JsonWriter& into, const std::string& asset) {
    WriteTemplate(into, AssetBundleManager::GetLevelTemplate<LevelTemplate>(asset));
}
void WriteObstacle(JsonWriter& into, const std::string& asset) {
    WriteTemplate(into, AssetBundleManager::GetGameObstacle<GameObstacle>(asset));
}
void WriteModel(JsonWriter& into, const std::string& asset) {
    const auto* model = AssetBundleManager::GetGameHero<GameHero>(asset);
    // Also logs a model that WriteTemplate then leaves out as a default. Null is passed on, since
    // WriteTemplate tests for it.
    if (model) engine::LogInfo("MODEL: " + model->GameUnit::Name);
    WriteTemplate(into, model);
}

// `Wanted` points to a member instead of holding a value, so the table can be constant while
// Document reads the switch from its own component.
struct ContentKind {
    const char* Key;
    bool DataUploader::*Wanted;
    const char *Folder, *Ending;
    Write WriteAsset;
};
// The order of the rows is the order of the keys in the document. Rows may share a switch:
// CardImages turns on seven of them, SpecialEffects three.
constexpr ContentKind Kinds[] = {
    {"leveltemplates", &DataUploader::GameBoards, "levels/Gameboards", ".tmpl", WriteBoard},
    {"obstacles", &DataUploader::Obstacles, "obst/Obstacles", ".tmpl", WriteObstacle},
    {"models", &DataUploader::Models, "units/Heroes", ".tmpl", WriteModel},
    {"music", &DataUploader::Music, "music", ".ogg", WriteName},
    {"imeq", &DataUploader::CardImages, "images/CardEquipmentImages", ".png", WriteName},
    {"imc", &DataUploader::CardImages, "images/CardImages", ".png", WriteName},
    {"imlvl", &DataUploader::CardImages, "images/CardLevelImages", ".png", WriteName},
    {"imally", &DataUploader::CardImages, "images/CardAllyImages", ".png", WriteName},
    {"imlandmark", &DataUploader::CardImages, "images/CardLandmarkImages", ".png", WriteName},
    {"immi", &DataUploader::CardImages, "mapicons/MapIcons", ".png", WriteName},
    {"imptr", &DataUploader::CardImages, "portraits", ".png", WriteName},
    {"fx_play0", &DataUploader::SpecialEffects, "effects/EffectsPlay", ".tmpl", WriteName},
    {"fx_play", &DataUploader::SpecialEffects, "effects/EffectsAttack", ".tmpl", WriteName},
    {"fx_ongo", &DataUploader::SpecialEffects, "effects/EffectsOngoing", ".tmpl", WriteName}};

// No std::string may be made from the null that getenv returns for an unset variable. Unset and
// empty therefore look the same to ReasonAgainst.
std::string Given(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Keeps the password out of the log, even if a server or library repeats it.
std::string Masked(std::string text, const std::string& password) {
    for (size_t at = 0; !password.empty() && (at = text.find(password, at)) != std::string::npos;)
        text.replace(at, password.size(), "***");
    return MaskSecrets(text);
}

// "Authenticated" means no more than that the status was not 401. Without a reply there is neither
// status nor body, so the error text is logged instead.
void LogReply(const engine::HttpReply& reply, const std::string& password) {
    if (!reply.HasReply()) return engine::LogInfo("NO REPLY: " + Masked(reply.Error, password));
    engine::LogInfo((reply.Status == 401 ? "NOT Authenticated " : "Authenticated ") +
                    Masked(reply.Body, password));
}

}  // namespace

// Needs neither server nor login. With all switches off the result is an empty object.
std::string DataUploader::Document() const {
    JsonWriter document;
    document.BeginObject();
    for (const ContentKind& kind : Kinds) {
        if (!(this->*kind.Wanted)) continue;
        const std::vector<std::string> assets =
            AssetBundleManager::GetAssetsInFolder(kind.Folder, kind.Ending);
        // A kind without assets gets no key at all. A folder that holds nothing but a "default"
        // template still gets its key, with an empty array, because WriteTemplate leaves the
        // template out later.
        if (assets.empty()) continue;
        document.Key(kind.Key).BeginArray();
        for (const std::string& asset : assets) kind.WriteAsset(document, asset);
        document.EndArray();
    }
    return document.EndObject().Text();
}

// Returns the reason why the request must not go out, or an empty text if it may.
std::string DataUploader::ReasonAgainst(ServerType type, const engine::HttpRequest& request) {
    static const engine::Pattern secure("^(?i)https://"),
        thisMachine("^http://(127\\.[0-9.]+|localhost)[:/]");
    if (type == ServerType::Remote && !secure.IsIn(request.Url))
        return "the remote server is reached over https only";
    if (!secure.IsIn(request.Url) && !thisMachine.IsIn(request.Url))
        return "over plain http only to this machine";
    // A local upload passes even if both variables are unset.
    if (type == ServerType::Remote && (request.UserName.empty() || request.Password.empty()))
        return "QUILLVANE_UPLOAD_USER and QUILLVANE_UPLOAD_PASSWORD say who uploads";
    return {};
}

void DataUploader::SendToServer(ServerType type) {
    engine::HttpRequest request;
    request.Url = DevelopmentServer::Named(type == ServerType::Remote ? RemoteServer : Server);
    request.Method = engine::HttpMethod::Post;
    request.UserName = Given("QUILLVANE_UPLOAD_USER");
    request.Password = Given("QUILLVANE_UPLOAD_PASSWORD");
    // Checked before Document is called, so that a refused upload does not load templates for
    // nothing.
    if (const std::string reason = ReasonAgainst(type, request); !reason.empty())
        return engine::LogInfo("NOT SENT: " + reason);
    const std::string document = Document();
    engine::LogInfo("JSON: " + document);
    request.Form = {{"json", document}};
    // The reply may come after this method has returned, so the lambda holds its own copy of the
    // password. It does not capture the component, which may be gone by then.
    engine::HttpClient::Shared().Send(
        request, [password = request.Password](engine::HttpReply& reply) { LogReply(reply, password); });
}

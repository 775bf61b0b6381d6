/*
 * Loads sprites by name and keeps them in one shared cache; small pictures share an atlas page,
 * others get a texture of their own. Load() decodes the picture, passes it through Pack() and then
 * applies the notes that parts.xml has for it, so these override the defaults of a fresh sprite.
 * Name() puts ready-made sprites into the same cache. HandOverOne() searches that cache too and
 * moves one waiting texture at a time to the graphics card.
 */
#include "engine/render/Sprite.h"

#include "engine/authored/Node.h"
#include "engine/core/AssetCache.h"
#include "engine/core/Log.h"
#include "engine/render/Atlas.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Texture.h"

#include <map>

namespace engine {
namespace {

AssetCache<Sprite>& Known() {
    // A sprite in an atlas is never forgotten.
    static AssetCache<Sprite> known(Forget::WhenUnused,
                                    [](const Sprite& sprite) { return sprite.Picture.use_count() == 1; });
    return known;
}

// Applies what the file parts.xml beside a picture says about the picture:
//     <part name="panel" left="44" top="44" right="44" bottom="44" pivot="0.5 0" units="100" tiled="true"/>
void ApplyNotes(Sprite& sprite, const Node& notes) {
    const auto number = [&](const std::string& text) { return notes.Numbers(text, 1)[0]; };
    for (const auto& [name, value] : notes.Attributes) {
        if (name == "left")
            sprite.Border.x = number(value);
        else if (name == "bottom")
            sprite.Border.y = number(value);
        else if (name == "right")
            sprite.Border.z = number(value);
        else if (name == "top")
            sprite.Border.w = number(value);
        else if (name == "pivot")
            sprite.Pivot = {notes.Numbers(value, 2)[0], notes.Numbers(value, 2)[1]};
        else if (name == "units")
            sprite.PixelsPerUnit = number(value);
        else if (name == "tiled")
            sprite.Tiled = notes.Flag(name);
        else if (name != "name" && name != "width" && name != "height")
            throw AuthoredError(notes, "a picture has no \"" + name + "\"");
    }
}

// For "ui/panel" this looks in ui/parts.xml for the entry "panel". The first entry with that name
// wins, and a name without a slash has no notes. The pointer stays valid, since map entries don't
// move and a folder is filled only when it is new.
const Node* NotesOf(std::string_view name) {
    static std::map<std::string, Node, std::less<>> files;
    const size_t slash = name.rfind('/');
    if (slash == std::string_view::npos) return nullptr;
    const std::string folder(name.substr(0, slash));
    // The empty node is entered before reading, so a folder without a readable parts.xml is tried
    // once and then simply has no children.
    auto [file, isNew] = files.try_emplace(folder);
    const std::string path = folder + "/parts.xml";
    if (isNew && ReadAsset(path)) Guard(path, [&] { file->second = ReadNode(path); });
    for (const Node& notes : file->second.Children)
        if (const std::string* named = notes.Attribute("name"); named && *named == name.substr(slash + 1))
            return &notes;
    return nullptr;
}

}  // namespace

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    sprite->Title = texture->Name();
    sprite->Area = {{0, 0}, texture->Size()};
    // Moved last, since the lines above still read the name and the size from it.
    sprite->Picture = std::move(texture);
    return sprite;
}

std::shared_ptr<Sprite> Sprite::Pack(const Bitmap& picture, std::string name,
                                     const std::function<Bitmap()>& again) {
    std::shared_ptr<Sprite> sprite;
    if (Atlas::Fits(picture)) {
        const Atlas::Place place = Atlas::Shared().Add(picture, again);
        sprite = std::make_shared<Sprite>();
        sprite->Picture = place.Page;
        sprite->Area = place.Area;
    } else {
        sprite = Of(std::make_shared<Texture>(picture, again));
    }
    sprite->Title = std::move(name);
    return sprite;
}

void Sprite::Name(std::string_view name, std::shared_ptr<Sprite> sprite) {
    Known().Set(name, std::move(sprite));
}

std::shared_ptr<Sprite> Sprite::Load(std::string_view given) {
    const std::string name(given);
    return Known().Get(
        name,
        [&name]() -> std::shared_ptr<Sprite> {
            const auto picture = PictureFile::Load(name);
            if (!picture) return nullptr;
            auto sprite = Pack(picture->Pixels, name, picture->Again);
            // ApplyNotes changes the sprite in place: attributes handled before a wrong one stay
            // set.
            if (const Node* notes = NotesOf(name)) Guard("parts.xml", [&] { ApplyNotes(*sprite, *notes); });
            return sprite;
        },
        [&name] {
            static const auto missing = Pack(Bitmap::Placeholder());
            // A copy, so that each missing name gets its own Title while all share one placeholder
            // texture.
            auto sprite = std::make_shared<Sprite>(*missing);
            sprite->Title = name;
            return sprite;
        });
}

void Sprite::HandOverOne() {
    const Sprite* waiting = Known().FindIf(
        [](const Sprite& sprite) { return sprite.Picture && !sprite.Picture->IsHandedOver(); });
    if (waiting) waiting->Picture->HandOverAhead();
}

// In a texture 256 pixels wide, an area from x = 64 with width 32 gives 0.25 to 0.375. Without a
// texture the whole range from 0 to 1 is used.
glm::vec2 Sprite::UvMin() const { return Picture ? Area.Min / Picture->Size() : glm::vec2(0); }
glm::vec2 Sprite::UvMax() const { return Picture ? Area.Max() / Picture->Size() : glm::vec2(1); }

}  // namespace engine

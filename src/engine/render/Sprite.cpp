#include "engine/render/Sprite.h"

#include "engine/authored/Node.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/render/Atlas.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Texture.h"

#include <map>

namespace engine {
namespace {

std::map<std::string, std::shared_ptr<Sprite>, std::less<>>& Known() {
    static std::map<std::string, std::shared_ptr<Sprite>, std::less<>> known;
    return known;
}

std::vector<float> Numbers(const Node& node, const std::string& text, size_t count) {
    auto numbers = ParseNumbers(text);
    if (!numbers || numbers->size() != count)
        throw AuthoredError(node, "\"" + text + "\" is no list of " + std::to_string(count) + " numbers");
    return *numbers;
}

// What pictures.xml says of a picture:
//     <picture name="ui/panel" border="left bottom right top" pivot="0.5 0" units="100" tiled="true"/>
void ApplyNotes(Sprite& sprite, const Node& notes) {
    for (const auto& [name, value] : notes.Attributes) {
        if (name == "border") {
            const auto border = Numbers(notes, value, 4);
            sprite.Border = {border[0], border[1], border[2], border[3]};
        } else if (name == "pivot") {
            const auto pivot = Numbers(notes, value, 2);
            sprite.Pivot = {pivot[0], pivot[1]};
        } else if (name == "units") {
            sprite.PixelsPerUnit = Numbers(notes, value, 1)[0];
        } else if (name == "tiled") {
            sprite.Tiled = value == "true";
        } else if (name != "name") {
            throw AuthoredError(notes, "a picture has no \"" + name + "\"");
        }
    }
}

const Node* NotesOf(std::string_view name) {
    static const Node file = [] {
        Node read;
        if (ReadAsset("pictures/pictures.xml"))
            Guard("pictures.xml", [&read] { read = ReadNode("pictures/pictures.xml"); });
        return read;
    }();
    for (const Node& notes : file.Children)
        if (const std::string* named = notes.Attribute("name"); named && *named == name) return &notes;
    return nullptr;
}

}  // namespace

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    sprite->Title = texture->Name();
    sprite->Area = {{0, 0}, texture->Size()};
    sprite->Picture = std::move(texture);
    return sprite;
}

std::shared_ptr<Sprite> Sprite::Pack(const Bitmap& picture, std::string name) {
    std::shared_ptr<Sprite> sprite;
    if (Atlas::Fits(picture)) {
        const Atlas::Place place = Atlas::Shared().Add(picture);
        sprite = std::make_shared<Sprite>();
        sprite->Picture = place.Page;
        sprite->Area = place.Area;
    } else {
        sprite = Of(std::make_shared<Texture>(picture));
    }
    sprite->Title = std::move(name);
    return sprite;
}

void Sprite::Name(std::string_view name, std::shared_ptr<Sprite> sprite) {
    Known().insert_or_assign(std::string(name), std::move(sprite));
}

std::shared_ptr<Sprite> Sprite::Load(std::string_view name) {
    if (const auto found = Known().find(name); found != Known().end()) return found->second;
    const std::string path = "pictures/" + std::string(name);
    auto bytes = ReadAsset(path + ".png");
    if (!bytes) bytes = ReadAsset(path + ".jpg");
    const auto picture = bytes ? Bitmap::Decode(*bytes) : std::nullopt;
    if (!picture) LogError((bytes ? "Unreadable picture " : "There is no picture ") + std::string(name));
    auto sprite = Pack(picture ? *picture : Bitmap::Placeholder(), std::string(name));
    if (const Node* notes = NotesOf(name)) Guard("pictures.xml", [&] { ApplyNotes(*sprite, *notes); });
    Name(name, sprite);
    return sprite;
}

glm::vec2 Sprite::UvMin() const { return Picture ? Area.Min / Picture->Size() : glm::vec2(0); }
glm::vec2 Sprite::UvMax() const { return Picture ? Area.Max() / Picture->Size() : glm::vec2(1); }

}  // namespace engine

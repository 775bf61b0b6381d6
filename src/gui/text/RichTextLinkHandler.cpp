#include "gui/text/RichTextLinkHandler.h"

#include "engine/authored/Registry.h"
#include "engine/data/Unicode.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"

AUTHORED(RichTextLinkHandler, Component, Click);

namespace {

std::string TextOfLink(engine::Label& label, const std::string& link) {
    std::string text;
    const engine::TextLayout& laid = label.Laid();
    for (const engine::TextCharacter& character : laid.Characters)
        if (character.Link >= 0 && laid.Links[static_cast<size_t>(character.Link)] == link)
            engine::AppendCharacter(text, character.Character);
    return text;
}

}  // namespace

void RichTextLinkHandler::SetLinkCallback(const std::string& link, std::function<void()> callback) {
    _linkCallbacks[link] = std::move(callback);
}

void RichTextLinkHandler::Clear() { _linkCallbacks.clear(); }

void RichTextLinkHandler::Click() {
    auto* label = Host().Get<engine::Label>();
    const std::string link = label ? label->LinkAt(engine::Input::Pointer()) : "";
    if (link.empty()) return;
    engine::LogInfo("LINK: " + link + " / " + TextOfLink(*label, link));
    const auto found = _linkCallbacks.find(link);
    if (found == _linkCallbacks.end()) return;
    const auto callback = found->second;  // it may clear the others, and itself
    if (callback) callback();
}

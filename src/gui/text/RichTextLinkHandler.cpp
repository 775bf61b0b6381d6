/*
 * Runs the callback registered for the link under the finger when the text is tapped. Links
 * without a callback are logged and otherwise ignored.
 */
#include "gui/text/RichTextLinkHandler.h"

#include "engine/authored/Registry.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"

AUTHORED(RichTextLinkHandler, Component, Click);

void RichTextLinkHandler::SetLinkCallback(const std::string& link, std::function<void()> callback) {
    // A second callback for the same link replaces the first. An empty function is accepted, and
    // Click then does nothing for that link.
    _linkCallbacks[link] = std::move(callback);
}

void RichTextLinkHandler::Clear() { _linkCallbacks.clear(); }

void RichTextLinkHandler::Click() {
    auto* label = Host().Get<engine::Label>();
    const glm::vec2 finger = engine::Input::Pointer();
    const std::string link = label ? label->LinkAt(finger) : "";
    if (!link.empty()) engine::LogInfo("LINK: " + link + " / " + label->LinkTextAt(finger));
    const auto found = _linkCallbacks.find(link);
    if (found == _linkCallbacks.end()) return;
    const auto callback = found->second;  // a copy: the callback may remove callbacks
    if (callback) callback();
}

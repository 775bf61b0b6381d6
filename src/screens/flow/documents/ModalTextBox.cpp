/*
 * Opens one scrolling box for whatever text it is given, and turns JSON documents into rich text
 * with working links. A document is loaded and formatted by ShowDocument, then passes through Show
 * to Open, which is also where an empty box starts. Opening and hiding both end a wait for the
 * change log, so a late reply cannot replace a text opened in the meantime. The code for the
 * change log shares Text, Awaited and the dates of the log with the code here.
 */
#include "screens/flow/documents/ModalTextBox.h"

#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/data/Json.h"
#include "engine/data/Pattern.h"
#include "engine/device/Device.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/look/GameConfig.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/lists/AwaitedList.h"
#include "gui/text/RichTextLinkHandler.h"

AUTHORED(ModalTextBox, GUIElement, Text, TextLinkHandler, ScrollRect, Awaited, TextSizeSmallScreen,
         StaticFileCheckInterval, ChangeLogNotifyMainMenu, ChangeLogNotifyOptions, Show_TermsOfService,
         Show_PrivacyPolicy, Show_ChangeLog, OnBack);

engine::Ref<ModalTextBox> ModalTextBox::Instance;

void ModalTextBox::DoAwake() {
    Wake(*this);
    // Only the box held in Instance goes on; a second one must not register itself as the
    // Documents.
    if (Instance != this) return;
    // RefreshNotifiers compares this date with the log's. Left at MinDate, it would make a log the
    // player has read look new.
    _changeLogLastView = VQPlayerPrefs::GetDate("clLastView").Ticks;
    for (const auto& notifier : {ChangeLogNotifyMainMenu, ChangeLogNotifyOptions})
        if (notifier) notifier->SetActive(false);
    Documents::Use(this);
}

// ---- opening the box --------------------------------------------------------------------------------------

void ModalTextBox::Show() { Open(""); }
void ModalTextBox::Show(const std::string& text) { Open(text.empty() ? "ERROR: Text missing." : text); }

void ModalTextBox::Open(const std::string& text) {
    // Since opening clears the flag, Show_ChangeLog has to set it after its call to Show.
    _awaitsChangeLog = false;
    Awaited->Came();
    if (GameConfig::Instance && GameConfig::Instance->DeviceScreenSize == GameConfig::ScreenSize::Small)
        Text->SetFontSize(TextSizeSmallScreen);
    Text->SetText(text);
    FadeIn();
    // Ends any scrolling left over from the previous text, so that the new one stays at its
    // beginning.
    ScrollRect->StopMovement();
    ScrollRect->SetVertical(1);
}

void ModalTextBox::Hide() {
    _awaitsChangeLog = false;
    FadeOut();
}

// ---- documents --------------------------------------------------------------------------------------------

void ModalTextBox::Show_TermsOfService() { ShowDocument("terms_of_service"); }
void ModalTextBox::Show_PrivacyPolicy() { ShowDocument("privacy_policy"); }

// A document that is not found leaves the text empty, and Show then puts its error message in the
// box. The text is assigned only once parsing and formatting are done, so it cannot hold half a
// document.
void ModalTextBox::ShowDocument(const char* name) {
    std::string text;
    engine::Guard(std::string("the document ") + name, [&] {
        if (const auto document = AssetBundleManager::GetText(name))
            text = FormatJSON(engine::Json::Parse(*document));
    });
    Show(text);
}

// Drops the link callbacks of the previous document before Linked adds new ones. Calling this
// therefore changes the links of the open box, even if the returned text is not shown.
std::string ModalTextBox::FormatJSON(const engine::Json& document) {
    TextLinkHandler->Clear();
    std::string text = "<b><size=+30>" + document["title"].TextOr("") + "</size></b>";
    for (const engine::Json& chapter : document["sections"].Elements()) {
        const std::string number = chapter["id"].TextOr("");
        // A chapter with the id 2 and the title Use becomes "2. Use"; without an id the dot is
        // left out too.
        text += "\n\n<b><size=+10>" + (number.empty() ? number : number + ". ") +
                chapter["title"].TextOr("") + "</size></b>";
        for (const engine::Json& section : chapter["sections"].Elements()) {
            const std::string id = section["id"].TextOr("");
            // The id "*" marks an item of a list, which gets a dash in place of a number.
            text += "\n" + (id == "*" ? "    -" : id) + "<indent=8%>" + Linked(section) + "</indent>";
            for (const engine::Json& detail : section["sections"].Elements())
                text += "\n<indent=8%>" + detail["id"].TextOr("") + "<indent=15%>" + Linked(detail) +
                        "</indent></indent>";
        }
    }
    return text;
}

std::string ModalTextBox::Linked(const engine::Json& section) {
    // The first group is the link's id, the second its label. A label that contains another tag
    // does not match, and stays as it was.
    static const engine::Pattern RX_HandleLinks("<link=\"([^\"]+)\">([^<]+)</link>");
    return RX_HandleLinks.Replace(section["text"].TextOr(""), [&](const engine::PatternMatch& link) {
        const std::string id(link[1]);
        // The callback keeps its own copy of the address, because it runs on a tap, after the
        // parsed document is gone. A link without an address is coloured but gets no callback.
        if (const std::string address = section["links"][id].TextOr(""); !address.empty())
            TextLinkHandler->SetLinkCallback(id, [address] { engine::Device::OpenLink(address); });
        return "<link=\"" + id + "\"><#DDC369>" + std::string(link[2]) + "</color></link>";
    });
}

#pragma once
#include "engine/core/Clock.h"
#include "gui/boxes/Documents.h"
#include "gui/boxes/FadingBox.h"
#include "net/package/VanePackage.h"

#include <string>

class AwaitedList;
class RichTextLinkHandler;
namespace engine {
class Label;
class ScrollView;
}  // namespace engine

// Shows long texts: the terms, the privacy policy, and what has changed in the game. A marker tells the
// player of new changes.
class ModalTextBox : public FadingBox, public Documents {
  public:
    static engine::Ref<ModalTextBox> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> Text{};
    engine::Ref<RichTextLinkHandler> TextLinkHandler{};
    engine::Ref<engine::ScrollView> ScrollRect{};
    engine::Ref<AwaitedList> Awaited{};
    float TextSizeSmallScreen = 36;
    float StaticFileCheckInterval = 3600;  // seconds between checks for new changes
    // Shown while there are changes that the player has not read.
    engine::Ref<engine::Object> ChangeLogNotifyMainMenu{}, ChangeLogNotifyOptions{};

    void Show_TermsOfService() override;
    void Show_PrivacyPolicy() override;
    void Show_ChangeLog();
    void Show(const std::string& text);
    void Show();  // opens an empty box, for a text that is still loading
    // Returns the document's chapters and sections as rich text, and makes its links work in this box.
    std::string FormatJSON(const engine::Json& document);

    void OnBack() override { Hide(); }
    void Hide() override;
    void DoAwake() override;
    void DoStart() override { CheckChangeLog(); }
    void OnFrame() override;
    void OnDestroyed() override { Documents::Forget(*this); }

  private:
    void Open(const std::string& text);
    void ShowDocument(const char* name);
    std::string Linked(const engine::Json& section);

    // ModalTextBoxChangeLog.cpp
    void CheckChangeLog();
    void ChangeLogReceived(const engine::Json& log);
    void ShowChangeLog(const engine::Json& log);
    void RefreshNotifiers();

    engine::Clock::Ticks _changeLogLastPrioUpdate = engine::Clock::MinDate;
    engine::Clock::Ticks _changeLogLastView = engine::Clock::MinDate;
    float _staticFileCheckTimer = 0;
    bool _awaitsChangeLog = false;  // the box is open, and waits for the change log
};

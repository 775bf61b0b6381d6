/*
 * Opens one sample of each kind of box, list, counter and sound, and writes what the player
 * answers into one label. The handlers call shared boxes and managers, and the callbacks they pass
 * end in Say. OnStart sets up only the parts that the layout has set, so one class can serve pages
 * with different contents. A page with Experience is the one with counters, and must have Gold,
 * Gems, Badge and Range as well.
 */
#include "screens/flow/gallery/Gallery.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "foundation/sound/MusicManager.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInfo.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/boxes/MessageBoxListSelect.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/boxes/ModalCustom.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/GUILevelBadge.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/elements/FilterRangeInt.h"
#include "gui/lists/ItemList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIElementHidden.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "gui/text/RichTextLinkHandler.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

namespace {

// A row that shows a text.
class TextItem : public ListItem {
  public:
    engine::Ref<engine::Label> Text{};
    engine::Ref<engine::Object> Mark{};

    // Ignores its arguments and reads BackingObject instead, so that has to be set to a string
    // before either of these two is called.
    void DoSetDisplayObject(const ListObject&, int) override { RefreshDisplayObject(); }
    void RefreshDisplayObject() override { Text->SetText(*BackingObject.As<std::string>()); }
    void OnSelectChange(bool selected) override { Mark->SetActive(selected); }
};
AUTHORED(TextItem, ListItem, Text, Mark);

// Counts from 1: Entries("Slot", 5) gives "Slot 1" to "Slot 5", and a count of zero or less gives
// an empty list.
std::vector<ListObject> Entries(const std::string& name, int count) {
    std::vector<ListObject> entries;
    for (int i = 1; i <= count; ++i) entries.push_back(ListObject::Of(name + " " + std::to_string(i)));
    return entries;
}

// Makes a card from nothing but these values, with no catalogue behind it. The potions differ only
// in name, image and number.
std::shared_ptr<ServerCard> Potion(const std::string& name, const std::string& image, int32_t number) {
    auto card = std::make_shared<ServerCard>(ServerCard::CardType::Consumable);
    card->MainType = CardMainType::Consumable;
    card->SubType = CardSubType::Heal;
    card->Class = HeroClass::All;
    card->Name = name;
    card->Image = image;
    card->Text = "Heal a hero.";
    card->Number = number;
    return card;
}

}  // namespace

AUTHORED(Gallery, GUIScreen, Answer, Gold, Gems, Experience, Badge, Range, Links, Win, TellRange, Row, Column,
         Guest, PopupTemplate, PopupPlace, ShowMessage, ShowParchment, ShowHold, ShowInfo, ShowInput,
         ShowMultiLine, ShowTerms, ShowList, ShowPay, ShowGuest, ShowLoading, ShowToast, ShowBanner,
         ShowPopup, FillColumn, PlayMusic, PlayOnce, SetMusicVolume, SetSoundVolume, SwitchAmbience);

void Gallery::OnStart() {
    // A page that sits inside another screen is not shown from here; only one without a parent
    // shows itself.
    if (!ParentScreen) Show();
    if (Row) {
        Row->ClickCallback = [this](ListItem& item) { Row->SelectItem(item); };
        Row->SetList(Entries("Slot", 5));
        // SetList has to come first, as front() needs at least one row to exist.
        Row->SelectItem(*Row->ListItems.front());
    }
    if (Column) FillColumn(10000);
    if (Links) {
        // The callback keeps only the pointer, so the words must be literals, which live as long
        // as the program.
        const auto say = [](const char* words) {
            return [words] { GUIRoot::Instance->ErrorMessage->Show(words, "", 2, 1); };
        };
        Links->SetLinkCallback("owl", say("The owl says nothing."));
        Links->SetLinkCallback("miller", say("The miller saw a light."));
    }
    // Pages without a level bar end here. Everything below uses the counters, the badge and the
    // range without asking whether they are set.
    if (!Experience) return;
    // The level bar reads the tiers from the server's rules: without a server they are set here.
    if (Quillvane::GameManager* hub = Quillvane::GameManager::Instance.Get())
        hub->ServerRules->LevelXPTiers = {0,    100,  250,  450,  700,  1000, 1400, 1900,
                                          2500, 3200, 4000, 5000, 6200, 7600, 9200};
    Gold->SetValue(500);
    Gems->SetValue(50);
    // The 60 points at the start lie below the second tier of 100, which agrees with level 1 on
    // the badge.
    Experience->SetXP(_experience);
    Badge->Set(1, 1);
    Range->Host().SetActive(true);
    TellRange();
}

// Works on its own copy, so the caller's string stays as it was: "owl" gives "Owl", and an empty
// name stays empty.
std::string Gallery::Title(std::string name) {
    name[0] = static_cast<char>(std::toupper(name[0]));
    return name;
}

void Gallery::Win() {
    Gold->UpdateValue(Gold->Value() + 120, 0);
    Gems->UpdateValue(Gems->Value() + 2, 0.3F);
    // The exchange stores the new total and hands back the old one, so the bar can count between
    // the two. The first win goes from 60 to 190, past the tier of 100. The badge's second value
    // is 1 for levels 1 to 5, 2 for levels 6 to 11, and so on, by whole division.
    const int before = std::exchange(_experience, _experience + 130);
    Experience->Count(before, _experience, {}, [this](int level) { Badge->Set(level, 1 + level / 6); });
}

void Gallery::TellRange() {
    constexpr const char* names[] = {"Archers", "Fighters", "Mages", "Priests", "Rogues"};
    // The two values index the names, so they must stay within 0 to 4. For 1 and 3 the answer is
    // "Fighters to Priests", for 2 and 2 it is "Mages", and an untouched range gives "All classes"
    // whatever its values are.
    const std::string first = names[Range->ValueMin()], last = names[Range->ValueMax()];
    Say(!Range->IsChanged() ? "All classes" : first == last ? first : first + " to " + last);
}

// The label is optional, so the handlers also work on a page that shows no answers.
void Gallery::Say(const std::string& answer) {
    if (Answer) Answer->SetText(answer);
}

// The callbacks hold a bare pointer to this page, here and in the boxes below, so the page must
// still exist when the player answers.
void Gallery::ShowMessage() {
    MessageBox::Instance->Show(
        "The Road North", "Somebody has moved the bridge again.\nFind out who, and <b>bring it back</b>.",
        true, [this] { Say("OK"); }, [this] { Say("Cancel"); }, {.ShowCancelButton = true});
}

void Gallery::ShowParchment() {
    MessageBox::Instance->Show("A Letter", "Come to the mill at dusk.\nCome alone.", false,
                               [this] { Say("Read"); }, {},
                               {.Back = MessageBox::BackType::Parchment, .Type = "gold", .SizeTall = true});
}

void Gallery::ShowHold() {
    // The cancel callback is left empty, so after a cancel the label keeps its earlier answer.
    MessageBox::Instance->Show(
        "Leave the Clan", "Hold the button to leave.", true, [this] { Say("Held"); }, {},
        {.ShowCancelButton = true, .OKButtonLabel = "leave", .RequireOKLongPress = true});
}

void Gallery::ShowInfo() {
    MessageBoxInfo::Instance->Show("Wounds", "A hero with three wounds has to rest.",
                                   [this] { Say("Known"); });
}

void Gallery::ShowInput() {
    MessageBoxInput::Instance->Show(
        "Name", "What shall we call you?", "", [this](const std::string& text) { Say(text); }, true,
        [](std::string& text, std::string& error) {
            // The error text is set on every call, and the result alone decides: "Bo" is refused
            // with two letters, "Ann" passes with three.
            error = "A name has at least three letters.";
            return text.size() >= 3;
        });
}

void Gallery::ShowMultiLine() {
    MessageBoxInput::Instance->ShowMultiLine("Clan Message", "Your members read it first.", "Be brave!", 200,
                                             [this](const std::string& text) { Say(text); });
}

void Gallery::ShowTerms() {
    // The box has to be open before the check box is switched on in it. The rule of three letters
    // applies here too.
    ShowInput();
    MessageBoxInput::Instance->EnableCheckBoxTOSandPrivacy();
}

void Gallery::ShowList() {
    std::vector<std::string> items;
    for (int i = 1; i <= 12; ++i) items.push_back("Deck " + std::to_string(i));
    // The last argument repeats the text of an entry, so it must follow the pattern that the loop
    // uses.
    MessageBoxListSelect::Instance->Show(
        "Choose a Deck", items, [this](int, const std::string& item) { Say(item); }, "Deck 2");
}

void Gallery::ShowPay() {
    MessageBoxPay::Instance->Show(
        "Heal at Once", "Mira is on her feet again for", engine::Sprite::Load("ui/icon_injury"), 0, 25, false,
        [this](const std::string& kind, int) { Say("Paid with " + kind); }, [this] { Say("Not paid"); },
        {Potion("Marrow Tonic", "marrow_tonic", 3), Potion("Honeyed Dawn", "honeyed_dawn", 0)});
    // Goes to the box that has just been opened, so it must follow Show.
    MessageBoxPay::Instance->ShowLowerText("or wait for 2 h 10 min");
}

void Gallery::ShowGuest() { ModalCustom::Instance->Show(*Guest, true); }

// The box opens at once; what Show returns is handed to CallLater, which runs it after the delay.
void Gallery::ShowLoading() { CallLater(2, LoadingBox::Instance->Show("Asking the server...")); }

void Gallery::ShowToast() {
    GUIRoot::Instance->ErrorMessage->Show("The deck needs three heroes", "Choose one more.", 3, 1);
}

void Gallery::ShowBanner() { GUIRoot::Instance->ShowConnectionError("No connection to the server"); }

void Gallery::ShowPopup() {
    // Each press makes a new copy under PopupPlace, so the template stays unused and several
    // popups can be there together.
    engine::Copy(*PopupTemplate, PopupPlace.Get()).Get<PopupAnimText>()->Init("+ 120", "experience");
}

void Gallery::FillColumn(int entries) { Column->SetList(Entries("Entry", entries)); }

// ---- sounds -----------------------------------------------------------------------------------------------

void Gallery::PlayMusic(const std::string& name) {
    MusicManager::Instance->CrossFade({engine::Sound::Load("music/" + name), 0.6F}, 2);
}

void Gallery::PlayOnce(const std::string& name) {
    ::Music music(engine::Sound::Load("music/" + name), 0.8F);
    // Has to be set before the piece is handed over: one that repeats would not end, and the
    // earlier music could not return.
    music.Loop = false;
    MusicManager::Instance->PlayAtOnce(music);
}

namespace {

// Turns a slider's 0 to 1 into decibels: 1 gives 0, 0.5 gives -15, and values just above 0 come
// near -30. Zero and below jump to -80, as the straight line alone would leave the sound audible.
float Decibels(float volume) { return volume <= 0 ? -80 : -30 * (1 - volume); }

}  // namespace

void Gallery::SetMusicVolume(float volume) {
    // The name has to match a parameter of the mixer, as does the one for sounds below.
    MusicManager::Instance->MasterMixer->SetFloat("VolumeMusic", Decibels(volume));
}
void Gallery::SetSoundVolume(float volume) {
    MusicManager::Instance->MasterMixer->SetFloat("VolumeSound", Decibels(volume));
}
void Gallery::SwitchAmbience() {
    // Asks the manager for the present state instead of keeping a flag here, so the switch stays
    // right if other code changes it.
    MusicManager::Instance->SetMixerAmbienceEnabled(!MusicManager::Instance->MixerAmbienceEnabled());
}

/*
 * Keeps unsent texts by player and subject in one object that outlives scene changes. Show fills
 * an input and binds it, so that each change updates the store.
 */
#include "gui/text/Drafts.h"

#include "engine/core/Object.h"
#include "engine/ui/TextInput.h"
#include "net/session/VaneNetwork.h"

Drafts& Drafts::Instance() {
    static engine::Ref<Drafts> instance;
    if (!instance) {
        engine::Object& object = engine::Object::Create("Drafts");
        engine::KeepAcrossScenes(object);
        instance = object.Add<Drafts>();
    }
    return *instance;
}

void Drafts::Show(engine::TextInput& input, const std::string& about, const std::string& otherwise) {
    Drafts& self = Instance();
    input.Changed.Remove(&self);  // the input may still be bound to another draft
    // Notes the current player as the draft's owner and uses his number as the key. A std::map
    // never moves its elements, so the handler below can hold this reference.
    Words& words = self._words[self._whose[about] = VaneNetwork::GetUserID()];
    const auto draft = words.find(about);
    input.SetText(draft == words.end() ? otherwise : draft->second);
    input.Changed.Add(&self, [&words, about, otherwise](const std::string& text) {
        // A text equal to the given one is no draft, so its entry is removed.
        if (text == otherwise)
            words.erase(about);
        else
            words[about] = text;
    });
}

void Drafts::Keep(const std::string& about, const std::string& words) {
    Drafts& self = Instance();
    self._words[self._whose[about] = VaneNetwork::GetUserID()][about] = words;
}

void Drafts::Forget(const std::string& about) {
    Drafts& self = Instance();
    // Takes the noted owner, as the player signed in now may be another.
    if (const auto whose = self._whose.find(about); whose != self._whose.end())
        self._words[whose->second].erase(about);
}

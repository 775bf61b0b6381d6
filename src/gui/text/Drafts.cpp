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

Drafts::Words& Drafts::OfPlayer() { return _words[VaneNetwork::GetUserID()]; }

void Drafts::Show(engine::TextInput& input, const std::string& about, const std::string& otherwise) {
    Drafts& self = Instance();
    input.Changed.Remove(&self);  // it may have been about something else
    Words& words = self.OfPlayer();
    const auto draft = words.find(about);
    input.SetText(draft == words.end() ? otherwise : draft->second);
    input.Changed.Add(&self, [&words, about, otherwise](const std::string& text) {
        if (text == otherwise)
            words.erase(about);
        else
            words[about] = text;
    });
}

void Drafts::Keep(const std::string& about, const std::string& words) {
    Instance().OfPlayer()[about] = words;
}

void Drafts::Forget(const std::string& about) { Instance().OfPlayer().erase(about); }

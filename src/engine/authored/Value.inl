#pragma once
namespace engine {

template <class V>
void ReadValue(V& value, const Written& written, Object& holder, Reading& reading) {
    const std::string_view text = written.Text;
    const auto wrong = [&](std::string_view kind) {
        return AuthoredError(written.Where, "\"" + std::string(text) + "\" is no " + std::string(kind));
    };
    if constexpr (!AuthoredRecord<V> && !detail::IsOptional<V>)
        if (written.Element) CheckHasNoFields(*written.Element, detail::IsVector<V>);
    if constexpr (std::is_same_v<V, std::string>) {
        value = std::string(text);
    } else if constexpr (std::is_same_v<V, bool>) {
        if (text != "true" && text != "false") throw wrong("true or false");
        value = text == "true";
    } else if constexpr (std::is_enum_v<V>) {
        const auto values = EnumValues<V>();
        const auto named =
            std::find_if(values.begin(), values.end(), [&](V v) { return EnumName(v) == text; });
        if (named == values.end()) throw wrong("value of this enumeration");
        value = *named;
    } else if constexpr (std::is_arithmetic_v<V>) {
        const auto number = ParseNumber<V>(text);
        if (!number) throw wrong("number");
        value = *number;
    } else if constexpr (std::is_same_v<V, glm::vec2> || std::is_same_v<V, glm::vec3> ||
                         std::is_same_v<V, glm::vec4>) {
        if (!ReadNumbers(text, &value[0], V::length()))
            throw wrong("list of " + std::to_string(V::length()) + " numbers");
    } else if constexpr (detail::HasParse<V>) {
        const std::optional<V> parsed = V::Parse(text);
        if (!parsed) throw wrong("value of this kind");
        value = *parsed;
    } else if constexpr (detail::IsOptional<V>) {
        ReadValue(value.emplace(), written, holder, reading);
    } else if constexpr (detail::IsShared<V>) {
        value = text.empty() ? nullptr : V::element_type::Load(text);
    } else if constexpr (detail::IsRef<V>) {
        using Target = std::remove_pointer_t<decltype(value.Get())>;
        value = nullptr;
        if (text.empty()) return;
        reading.Later([&value, &holder, path = std::string(text), &where = written.Where] {
            if constexpr (std::is_same_v<std::remove_const_t<Target>, Object>) {
                value = &FindReferenced(holder, path, where);
            } else if constexpr (std::is_same_v<std::remove_const_t<Target>, Component>) {
                value = &FindComponent(holder, path, where);
            } else {
                value = FindReferenced(holder, path, where).Get<Target>();
                if (!value)
                    throw AuthoredError(where, "\"" + path + "\" has no component of the wanted type");
            }
        });
    } else if constexpr (detail::IsEvent<V>) {
        reading.Later([&value, &holder, bound = std::string(text), &where = written.Where] {
            value.Bindings = ReadBindings(holder, bound, where, V::Example());
        });
    } else if constexpr (detail::IsVector<V>) {
        value.clear();
        if (written.Element && !written.Element->Children.empty()) {
            // Resized once: references are written into the items later, so these must not move.
            value.resize(written.Element->Children.size());
            for (size_t i = 0; i < value.size(); ++i) {
                const Node& item = written.Element->Children[i];
                if (item.Name != "item")
                    throw AuthoredError(item, "a list holds <item>, not <" + item.Name + ">");
                ReadValue(value[i], Written{item, item.Text, &item}, holder, reading);
            }
        } else {
            const auto parts = SplitText(text, ';');
            value.resize(parts.size());
            for (size_t i = 0; i < parts.size(); ++i)
                ReadValue(value[i], Written{written.Where, parts[i]}, holder, reading);
        }
    } else {
        static_assert(AuthoredRecord<V>, "no authored file can write a value of this type");
        if (!written.Element) throw wrong("record: write it as an element");
        ReadFields(RecordFields<V>::All(), &value, *written.Element, holder, reading);
    }
}

template <class V>
void CopyValue(const V& from, V& to, const CopyMap& map) {
    if constexpr (detail::IsRef<V>) {
        to = map.Map(from);
    } else if constexpr (detail::IsEvent<V>) {
        to = from;
        for (Binding& binding : to.Bindings) binding.Target = map.Map(binding.Target);
    } else if constexpr (detail::IsVector<V>) {
        to.resize(from.size());
        if constexpr (std::is_same_v<V, std::vector<bool>>)
            to = from;
        else
            for (size_t i = 0; i < from.size(); ++i) CopyValue(from[i], to[i], map);
    } else if constexpr (AuthoredRecord<V>) {
        to = from;
        for (const auto& field : RecordFields<V>::All()) field->Copy(&from, &to, map);
    } else {
        to = from;
    }
}

template <class V>
void TellReferred(const V& value, const Referred& hears) {
    if constexpr (detail::IsRef<V>) {
        const auto* target = value.Get();
        if constexpr (std::is_convertible_v<decltype(target), const Object*>) {
            if (target) hears(*target);
        } else if (const auto* component = dynamic_cast<const Component*>(target)) {
            hears(component->Host());
        }
    } else if constexpr (detail::IsEvent<V>) {
        for (const Binding& binding : value.Bindings) TellReferred(binding.Target, hears);
    } else if constexpr (detail::IsVector<V>) {
        if constexpr (!std::is_same_v<V, std::vector<bool>>)
            for (const auto& part : value) TellReferred(part, hears);
    } else if constexpr (AuthoredRecord<V>) {
        for (const auto& field : RecordFields<V>::All()) field->TellReferred(&value, hears);
    }
}

}  // namespace engine

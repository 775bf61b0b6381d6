#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// A JSON value that can be built, changed and stored. Objects keep the order of their keys. Reading is
// lenient: a missing key or index reads as null, and null as 0, no text and an empty list.
class Json {
  public:
    struct Member;
    using Items = std::vector<Json>;
    using Members = std::vector<Member>;

    Json();
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();

    Json(bool value);
    Json(std::integral auto value) : Json(static_cast<std::int64_t>(value), 0) {}
    Json(double value);
    Json(std::string value);
    Json(std::string_view value);
    Json(const char* value);
    Json(Items items);
    Json(std::initializer_list<Member> members);

    static Json Object();
    static Json List(std::initializer_list<Json> items = {});
    template <class Range>
    static Json ListOf(const Range& values) {
        Items items;
        for (const auto& value : values) items.emplace_back(value);
        return Json(std::move(items));
    }
    // Null for text that is not JSON: callers treat a damaged file or body like a missing one.
    static Json Parse(std::string_view text);
    // Sets `fault` to the byte at which the text stops being JSON; leaves it alone if all is JSON.
    static Json Parse(std::string_view text, std::optional<std::size_t>& fault);
    std::string Print() const;

    bool IsNull() const;
    bool IsObject() const;
    bool IsList() const;
    bool IsSameAs(const Json& other) const;
    std::int64_t Int(std::int64_t otherwise = 0) const;
    double Real() const;
    std::string Text() const;
    bool Has(std::string_view key) const;

    // The value of a key, made when it is missing. Any value but an object first becomes an empty object.
    Json& operator[](std::string_view key) &;
    const Json& operator[](std::string_view key) const&;
    const Json& At(std::size_t index) const&;
    void Add(Json item);
    void Remove(std::string_view key);
    // Takes over every member of another object.
    void Merge(const Json& other);
    // Objects are merged all the way down, a null removes its key, and all else is replaced.
    void Patch(const Json& changes);

    const Items& AsItems() const&;
    const Members& AsMembers() const&;
    // Parts of a temporary value are returned as copies, so that a loop may run over them.
    Json operator[](std::string_view key) && { return std::as_const(*this)[key]; }
    Json At(std::size_t index) && { return std::as_const(*this).At(index); }
    Items AsItems() && { return std::as_const(*this).AsItems(); }
    Members AsMembers() &&;
    std::size_t Size() const;
    // Calls the visitor with what the value holds.
    template <class Visitor>
    void Visit(const Visitor& visitor) const {
        std::visit(visitor, _value);
    }

  private:
    Json(std::int64_t value, int);
    std::variant<std::monostate, bool, std::int64_t, double, std::string, Items, Members> _value;
};

struct Json::Member {
    std::string Key;
    Json Value;
};

inline Json::Members Json::AsMembers() && { return std::as_const(*this).AsMembers(); }

/*
 * Steps through the children of arrays and objects, which lie side by side in memory: one node for
 * an element, two for a member. Only the node pointer of the current Json moves, so a step leaves
 * the document's reference count alone.
 */
#include "engine/data/JsonRange.h"

#include "engine/data/JsonDocument.h"

namespace engine {

JsonElements::Iterator& JsonElements::Iterator::operator++() {
    ++_current._node;
    return *this;
}

JsonElements::Iterator JsonElements::begin() const {
    return Iterator(_list.IsArray() ? Json(_list._document, _list._node->Children) : Json());
}

JsonElements::Iterator JsonElements::end() const {
    // Needs no document, since iterators are compared by node alone.
    return Iterator(_list.IsArray() ? Json({}, _list._node->Children + _list.Size()) : Json());
}

JsonMembers::Iterator& JsonMembers::Iterator::operator++() {
    _key += 2;
    Read();
    return *this;
}

void JsonMembers::Iterator::Read() {
    if (_key == _end) return;
    _current.Key = _key->View();
    _current.Value._node = _key + 1;
}

JsonMembers::Iterator JsonMembers::begin() const {
    // Null for all but filled objects, so the loop ends at once.
    const JsonNode* keys = _object.IsArray() || _object.Size() == 0 ? nullptr : _object._node->Children;
    Iterator first({{}, Json(_object._document, nullptr)}, keys, keys ? keys + _object.Size() * 2 : nullptr);
    first.Read();
    return first;
}

JsonMembers::Iterator JsonMembers::end() const {
    const JsonNode* end = begin()._end;
    return Iterator({}, end, end);
}

}  // namespace engine

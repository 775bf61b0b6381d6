#pragma once
#include "engine/data/EnumNames.h"

#include <list>
#include <map>
#include <set>

// A ring of distinct values, for buttons that step an option through its values.
template <class T>
class CircularList {
  public:
    class Node {
      public:
        T Value{};
        Node* Next = this;
        Node* Prev = this;
    };

    CircularList() = default;
    CircularList(const CircularList&) = delete;
    CircularList& operator=(const CircularList&) = delete;
    CircularList(CircularList&&) noexcept = default;
    CircularList& operator=(CircularList&&) noexcept = default;

    // A value that the ring already has keeps its place.
    void Add(const T& value) {
        if (Node* known = Get(value)) {
            known->Value = value;
            return;
        }
        Node& node = _nodes.emplace_back(Node{value});
        node.Next = &_nodes.front();
        node.Prev = _nodes.size() == 1 ? &node : node.Next->Prev;
        node.Prev->Next = &node;
        node.Next->Prev = &node;
    }
    Node* Get(const T& value) {
        for (Node& node : _nodes)
            if (node.Value == value) return &node;
        return nullptr;
    }
    Node* Head() { return _nodes.empty() ? nullptr : &_nodes.front(); }

    static CircularList CreateFromEnum(const std::set<T>& exclude = {}) {
        CircularList ring;
        for (const T value : engine::EnumValues<T>())
            if (!exclude.contains(value)) ring.Add(value);
        return ring;
    }

  private:
    std::list<Node> _nodes{};  // a list, since nodes point to each other
};

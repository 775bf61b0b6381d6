/*
 * Stores items in heap-allocated nodes that the ring owns and links in both directions, with the
 * last node leading back to the head. Additions end in Insert and removals in Take, the two places
 * that change links and _count together. No tail is stored, as it is the node before the head.
 * Searches walk from the head and compare with the comparer given at construction, so "equal"
 * means whatever that function says.
 */
#pragma once
#include "engine/core/Log.h"

#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

// A doubly linked ring of items, some of which may be equal. Of equal items, only the first one's node can be
// given to AddAfter and AddBefore.
template <class T>
class CircularLinkedList {
  public:
    struct Node {
        T Value{};
        Node* Next = nullptr;
        Node* Previous = nullptr;
    };
    using Comparer = std::function<bool(const T&, const T&)>;

    CircularLinkedList() : CircularLinkedList(std::initializer_list<T>{}) {}
    CircularLinkedList(std::initializer_list<T> items, Comparer comparer = std::equal_to<T>())
        : _comparer(std::move(comparer)) {
        engine::Check(static_cast<bool>(_comparer), "comparer");
        for (const T& item : items) AddLast(item);
    }
    // The ring deletes its nodes, so a copy that shared them would delete them twice.
    CircularLinkedList(const CircularLinkedList&) = delete;
    CircularLinkedList& operator=(const CircularLinkedList&) = delete;
    ~CircularLinkedList() { Clear(); }

    Node* Head() const { return _head; }
    Node* Tail() const { return _head ? _head->Previous : nullptr; }
    int Count() const { return _count; }
    Node* operator[](int index) const {
        engine::Check(index >= 0 && index < _count, "index");
        Node* node = _head;
        while (index-- > 0) node = node->Next;
        return node;
    }

    // The place before the head is also the place after the tail. AddFirst and AddLast therefore
    // insert at the same spot, and differ only in whether the head moves: adding 0 to 1, 2, 3
    // gives 0, 1, 2, 3 here and 1, 2, 3, 0 with AddLast.
    void AddFirst(const T& item) { _head = &Insert(_head, item); }
    void AddLast(const T& item) { Insert(_head, item); }
    void AddAfter(Node* node, const T& item) {
        CheckOwn(node);
        // The tail is followed by the head, so a node between the two is the new tail.
        Insert(node->Next, item);
    }
    void AddBefore(Node* node, const T& item) {
        CheckOwn(node);
        Node& added = Insert(node, item);
        // Without this step, a node put before the head would count as the new tail.
        if (node == _head) _head = &added;
    }
    void AddAfterItem(const T& existing, const T& item) { AddAfter(Existing(existing), item); }
    void AddBeforeItem(const T& existing, const T& item) { AddBefore(Existing(existing), item); }

    Node* Find(const T& item) const {
        Node* node = _head;
        for (int i = 0; i < _count; ++i, node = node->Next)
            if (_comparer(node->Value, item)) return node;
        return nullptr;
    }
    bool Contains(const T& item) const { return Find(item) != nullptr; }

    bool Remove(const T& item) {
        Node* node = Find(item);
        if (node) Take(node);
        return node != nullptr;
    }
    // Each round searches from the head again, as the node found before is gone.
    void RemoveAll(const T& item) {
        while (Remove(item)) {
        }
    }
    bool RemoveHead() { return RemoveNode(Head()); }
    bool RemoveTail() { return RemoveNode(Tail()); }
    void Clear() {
        while (_head) Take(_head);
    }

    std::vector<T> Items() const {
        std::vector<T> items;
        // A ring has no null at its end, so the number of copied items stops the walk. In an empty
        // ring the null head is never followed.
        for (const Node* node = _head; static_cast<int>(items.size()) < _count; node = node->Next)
            items.push_back(node->Value);
        return items;
    }
    std::vector<T> ItemsReversed() const {
        std::vector<T> items;
        for (const Node* node = Tail(); static_cast<int>(items.size()) < _count; node = node->Previous)
            items.push_back(node->Value);
        return items;
    }
    void CopyTo(std::vector<T>& array, int arrayIndex) const {
        // This check must come first, as it keeps the unsigned subtraction below from wrapping
        // around. The array isn't enlarged: three items fit into an array of 5 from index 2, but
        // not from index 3.
        engine::Check(arrayIndex >= 0 && arrayIndex <= static_cast<int>(array.size()), "arrayIndex");
        const std::vector<T> items = Items();
        engine::Check(items.size() <= array.size() - static_cast<size_t>(arrayIndex),
                      "The array is too short");
        std::copy(items.begin(), items.end(), array.begin() + arrayIndex);
    }

  private:
    // Inserts a node before another, or as the only one of an empty ring.
    Node& Insert(Node* before, const T& item) {
        Node* node = new Node{item};
        if (before) {
            node->Next = before;
            node->Previous = before->Previous;
        } else {
            // A sole node is its own neighbour on both sides, so the linking below works for it as
            // well.
            _head = node->Next = node->Previous = node;
        }
        node->Previous->Next = node->Next->Previous = node;
        ++_count;
        return *node;
    }
    bool RemoveNode(Node* node) {
        if (node) Take(node);
        return node != nullptr;
    }
    void Take(Node* node) {
        // Frees the node when the method ends, after its neighbours have been linked to each
        // other.
        const std::unique_ptr<Node> taken(node);
        node->Previous->Next = node->Next;
        node->Next->Previous = node->Previous;
        if (node == _head) _head = node->Next;
        // The last node's Next is the node itself, so the head would otherwise point to freed
        // memory, and Clear would not end.
        if (--_count == 0) _head = nullptr;
    }
    void CheckOwn(Node* node) const {
        engine::Check(node != nullptr, "node");
        // Reads the node's value and walks the ring, so the pointer must be to a live node, and
        // the check takes time in proportion to Count().
        engine::Check(Find(node->Value) == node, "Node doesn't belongs to this list");
    }
    Node* Existing(const T& item) const {
        Node* node = Find(item);
        engine::Check(node != nullptr, "existingItem doesn't exist in the list");
        return node;
    }

    Comparer _comparer;
    Node* _head = nullptr;
    int _count = 0;
};

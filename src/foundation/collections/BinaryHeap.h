/*
 * Keeps items in one vector arranged as a heap with the least item in front. Searches and listings
 * go through Items(), which sorts that same vector and sets _sorted; Add and Remove() clear the
 * flag, since they keep only the heap order.
 */
#pragma once
#include "engine/core/Log.h"

#include <algorithm>
#include <functional>
#include <vector>

// Remove() takes out the least item. Items() sorts the items in place: a sorted list is a heap, too.
template <class T>
class BinaryHeap {
  public:
    static constexpr int DEFAULT_SIZE = 4;

    BinaryHeap() { SetCapacity(DEFAULT_SIZE); }
    // `count` must lie between 0 and the size of `data`.
    BinaryHeap(const std::vector<T>& data, int count) : _data(data.begin(), data.begin() + count) {
        std::make_heap(_data.begin(), _data.end(), std::greater<T>());
    }

    int Count() const { return static_cast<int>(_data.size()); }
    int Capacity() const { return static_cast<int>(_data.capacity()); }
    void SetCapacity(int capacity) { _data.reserve(static_cast<size_t>(std::max(capacity, Count()))); }

    void Add(const T& item) {
        _data.push_back(item);
        // std::greater turns the standard heap around, so that the least item and not the greatest
        // is in front.
        std::push_heap(_data.begin(), _data.end(), std::greater<T>());
        _sorted = false;
    }
    T Remove() {
        engine::Check(!_data.empty(), "Cannot remove item, heap is empty.");
        // Moves the least item to the back: of 2, 5, 9 the 2 goes there, and 5 comes to the front.
        std::pop_heap(_data.begin(), _data.end(), std::greater<T>());
        T item = std::move(_data.back());
        _data.pop_back();
        _sorted = false;
        return item;
    }
    // Unlike Remove(), an empty heap is allowed here and gives a default T.
    T Peek() const { return _data.empty() ? T() : _data.front(); }
    void Clear() { _data.clear(); }
    BinaryHeap Copy() const { return *this; }

    const std::vector<T>& Items() {
        if (!_sorted) std::sort(_data.begin(), _data.end());
        _sorted = true;
        return _data;
    }
    bool Contains(const T& item) { return std::binary_search(Items().begin(), Items().end(), item); }
    void CopyTo(std::vector<T>& array, int start) {
        std::copy(Items().begin(), Items().end(), array.begin() + start);
    }
    bool Remove(const T& item) {
        Items();
        const auto place = std::lower_bound(_data.begin(), _data.end(), item);
        if (place == _data.end() || item < *place) return false;
        // Erasing from a sorted vector leaves it sorted, so _sorted may stay true.
        _data.erase(place);
        return true;
    }

  private:
    std::vector<T> _data{};
    bool _sorted = false;
};

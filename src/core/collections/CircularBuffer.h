/*
 * Stores items in a ring over a vector of fixed length. `start` is the slot of the front item,
 * `size` counts the items from there on, and positions past the vector's end wrap round to its
 * beginning. Public indexes count from the front, and `slot` turns them into vector positions.
 * Pushing and popping move only `start` and `size`, so no other item is shifted.
 */
#pragma once

namespace Game {

// Keeps the latest values, up to a fixed number. Adding a value at one end of a full buffer overwrites the other end.
template <class T>
class CircularBuffer {
public:
    explicit CircularBuffer(int capacity, const std::vector<T>& items = {}) {
        if (capacity < 1) throw std::invalid_argument("Circular buffer cannot have negative or zero capacity.");
        if (int(items.size()) > capacity) throw std::invalid_argument("Too many items to fit circular buffer");
        buffer = items;
        // Slots without an item hold a default T, so T needs a default constructor.
        buffer.resize(std::size_t(capacity));
        size = int(items.size());
    }

    int Capacity() const { return int(buffer.size()); }
    int Size() const { return size; }
    bool IsFull() const { return size == Capacity(); }
    bool IsEmpty() const { return size == 0; }

    T& Front() { return refuseEmpty("Cannot access an empty buffer."), buffer[start]; }
    T& Back() { return refuseEmpty("Cannot access an empty buffer."), buffer[slot(size - 1)]; }
    T& operator[](int index) {  // 0 is the front
        if (IsEmpty()) throw std::out_of_range("Cannot access index " + std::to_string(index) + ". Buffer is empty");
        if (index < 0 || index >= size)
            throw std::out_of_range("Cannot access index " + std::to_string(index) + ". Buffer size is " +
                                    std::to_string(size));
        return buffer[slot(index)];
    }
    const T& operator[](int index) const { return const_cast<CircularBuffer&>(*this)[index]; }

    void PushBack(T item) {
        // In a full buffer this is the front's slot: with capacity 3, start 0 and size 3 it is 3 %
        // 3 = 0. The front then moves on to slot 1.
        buffer[slot(size)] = std::move(item);
        if (IsFull())
            start = slot(1);
        else
            ++size;
    }
    void PushFront(T item) {
        // A step back, written as capacity - 1 steps forward so that the index never goes
        // negative: with capacity 3, start 0 becomes 2. In a full buffer that slot holds the back
        // item.
        start = slot(Capacity() - 1);
        buffer[start] = std::move(item);
        if (!IsFull()) ++size;
    }
    void PopBack() {
        refuseEmpty("Cannot take elements from an empty buffer.");
        buffer[slot(--size)] = T();
    }
    void PopFront() {
        refuseEmpty("Cannot take elements from an empty buffer.");
        buffer[start] = T();
        start = slot(1);
        --size;
    }
    void Clear() {
        // The vector must keep its length, because that is the capacity.
        buffer.assign(buffer.size(), T());
        start = 0, size = 0;
    }
    std::vector<T> ToArray() const {
        std::vector<T> items;
        for (int i = 0; i < size; ++i) items.push_back(buffer[slot(i)]);
        return items;
    }

private:
    std::size_t slot(int index) const { return (start + std::size_t(index)) % buffer.size(); }
    void refuseEmpty(const char* message) const {
        if (IsEmpty()) throw std::logic_error(message);
    }

    std::vector<T> buffer;
    std::size_t start = 0;
    int size = 0;
};

}

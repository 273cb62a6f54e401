#pragma once
#include <vector>

namespace Game {

// An array that is filled anew again and again, such as the points of a trail. It grows by doubling.
template <class AllocatedType>
class BlockArrayAllocator {
public:
    static constexpr int INITIAL_SIZE = 256;
    enum class Content { Dropped, Copied };

    explicit BlockArrayAllocator(int initialSize = INITIAL_SIZE) : initialSize(initialSize) {}

    void clear() { positions = {}, numUsedPositions = 0; }
    // Makes room for the new size. If there is enough room already, it only starts anew, with a used count of 0.
    void resize(int newSize, Content content) {
        int size = int(positions.size());
        if (size >= newSize) return void(numUsedPositions = 0);
        while (size < newSize) size = size ? 2 * size : std::max(initialSize, 1);
        if (content == Content::Dropped) positions.clear();
        positions.resize(std::size_t(size));
    }
    int getNumUsedPositions() const { return numUsedPositions; }  // the highest index that was set, plus one
    std::vector<AllocatedType>& getPositions() {                  // the whole array, which is longer than its used part
        if (positions.empty()) resize(initialSize, Content::Dropped), numUsedPositions = 0;
        return positions;
    }
    const AllocatedType& operator[](int index) { return getPositions().at(std::size_t(index)); }
    void set(int index, AllocatedType value) {
        getPositions().at(std::size_t(index)) = std::move(value);
        numUsedPositions = std::max(numUsedPositions, index + 1);
    }

private:
    int initialSize, numUsedPositions = 0;
    std::vector<AllocatedType> positions;
};

}

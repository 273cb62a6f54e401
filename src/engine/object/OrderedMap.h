#pragma once
#include <initializer_list>

namespace engine {

// A map that keeps the order in which its keys came. Look-up takes constant time; erasing moves what stands behind, so
// many go at once with eraseIf.
// References to values last until the next insertion or removal.
template <class K, class V>
class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> list) {
        for (auto& [key, value] : list) (*this)[key] = value;
    }

    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    std::size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    void clear() { entries.clear(), index.clear(); }

    iterator find(const K& key) { return entries.begin() + place(key); }
    const_iterator find(const K& key) const { return entries.begin() + place(key); }
    bool contains(const K& key) const { return place(key) != entries.size(); }
    V* get(const K& key) {
        auto at = place(key);
        return at == entries.size() ? nullptr : &entries[at].second;
    }
    const V* get(const K& key) const { return const_cast<OrderedMap*>(this)->get(key); }
    V valueOr(const K& key, V otherwise = V()) const {
        const V* found = get(key);
        return found ? *found : std::move(otherwise);
    }
    V& at(const K& key) { return *checked(get(key)); }
    const V& at(const K& key) const { return *checked(get(key)); }

    V& operator[](const K& key) {
        std::size_t at = place(key);
        return at == entries.size() ? append(key, V()) : entries[at].second;
    }
    // Adds the value unless the key is there; gives what stands under the key then.
    V& insert(const K& key, V value) {
        std::size_t at = place(key);
        return at == entries.size() ? append(key, std::move(value)) : entries[at].second;
    }
    bool erase(const K& key) {
        std::size_t at = place(key);
        if (at == entries.size()) return false;
        if (entries.size() - 1 <= indexedFrom) {
            index.clear();
        } else {
            index.erase(key);
            for (auto& [each, place] : index) place -= place > at;
        }
        entries.erase(entries.begin() + at);  // last: the key may stand in there
        return true;
    }
    std::size_t eraseIf(auto isGone) {  // called with pairs of key and value
        std::size_t count = std::erase_if(entries, isGone);
        if (!count) return 0;
        index.clear();
        if (entries.size() > indexedFrom) addToIndex();
        return count;
    }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

private:
    static constexpr std::size_t indexedFrom = 8;  // a few keys are found faster by looking at each

    std::size_t place(const K& key) const {
        if (entries.size() > indexedFrom) {
            auto found = index.find(key);
            return found == index.end() ? entries.size() : found->second;
        }
        std::size_t at = 0;
        while (at < entries.size() && !(entries[at].first == key)) ++at;
        return at;
    }
    V& append(const K& key, V value) {
        entries.emplace_back(key, std::move(value));
        if (entries.size() > indexedFrom) addToIndex();
        return entries.back().second;
    }
    void addToIndex() {
        for (std::size_t i = index.size(); i < entries.size(); ++i) index.emplace(entries[i].first, i);
    }
    template <class P>
    static P checked(P value) {
        if (!value) throw std::out_of_range("no such key");
        return value;
    }

    std::vector<value_type> entries;
    std::unordered_map<K, std::size_t> index;
};

}

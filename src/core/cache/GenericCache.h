#pragma once
#include <sstream>

#include "core/collections/OrderedSet.h"
#include "core/tasks/TaskManager.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "engine/object/OrderedMap.h"

namespace Game {

// Gathers requests for single keys and fetches them together. A batch is fetched when it is full, or after a delay that
// starts with its first key.
template <class KeyType, class ValueType>
class BatchLoader {
public:
    using Keys = OrderedSet<KeyType>;
    using Values = OrderedMap<KeyType, ValueType>;
    // Must resolve the promise with a value for each key that it could fetch, or reject it for all of them.
    using Function = std::function<void(const Keys& keys, Promise<Values> values)>;

    BatchLoader(Function function, float maxBatchDelay, int maxBatchSize)
        : function(std::make_shared<Function>(std::move(function))),
          maxBatchDelay(maxBatchDelay),
          maxBatchSize(maxBatchSize) {}

    void load(const KeyType& key, Promise<ValueType> request) {
        if (!*pending) {
            auto batch = *pending = std::make_shared<Batch>();
            AutoPromiseTimer::instance()
                ->WaitFor(maxBatchDelay)
                .then(detached([batch, pending = pending, function = function] {
                    if (*pending == batch) pending->reset();
                    run(*batch, *function);
                }));
        }
        auto batch = *pending;
        batch->add(key, std::move(request));
        if (batch->keys.Count() < maxBatchSize) return;
        pending->reset();  // before the call, which may ask for more keys at once
        run(*batch, *function);
    }

private:
    struct Batch {
        Keys keys;
        Promise<Values> values;
        bool isRunning = false;

        void add(const KeyType& key, Promise<ValueType> request) {
            keys.Add(key);
            values
                .then(detached([key, request](const Values& values) {
                    const ValueType* value = values.get(key);
                    value ? request.resolve(*value) : request.reject(std::runtime_error("Key not returned in batch"));
                }))
                .catchError(detached([request](const Failure& failure) { request.rejectIfPending(failure); }));
        }
    };
    static void run(Batch& batch, const Function& function) {
        if (!std::exchange(batch.isRunning, true)) function(batch.keys, batch.values);
    }

    std::shared_ptr<Function> function;  // shared, because a waiting batch may outlive this loader
    float maxBatchDelay;
    int maxBatchSize;
    std::shared_ptr<std::shared_ptr<Batch>> pending = std::make_shared<std::shared_ptr<Batch>>();
};

// A cache of values by key. It fetches missing values on demand and answers with promises. A loader fetches one key at
// a time; a batch loader fetches all keys of a short time in one call.
//
//     summaries = CacheBuilder<std::string, UserSummary>()
//                     .setBatchLoader(fetchSummaries, 0.2f, 8)
//                     .setMaxTimeToLive(5min)
//                     .setEvictionPolicy(LRU_POLICY<std::string, UserSummary>(100))
//                     .build();
//
// A failed load stays failed until `invalidate`, `set` or eviction. With `retryFailures` the next request tries again.
// Main thread only.
template <class KeyType, class ValueType>
class ICache {
public:
    virtual ~ICache() = default;
    virtual Promise<ValueType> get(const KeyType& key) = 0;
    virtual void invalidate(const KeyType& key) = 0;
    virtual void set(const KeyType& key, ValueType value) = 0;  // used until a running load ends
};

template <class KeyType, class ValueType>
struct CacheEntry {
    KeyType key;
    std::optional<ValueType> value;
    std::optional<Promise<ValueType>> loaderPromise;  // a running load, a value from `set`, or a failed load
    std::optional<Instant> valueUpdatedTime, lastAccessedTime;
    std::optional<Duration> maxTimeToLive;
};

// Limits the number of entries. `comparer` orders them; the first ones are removed first.
template <class KeyType, class ValueType>
struct EvictionPolicy {
    using Entry = CacheEntry<KeyType, ValueType>;
    int maxEntries;
    std::function<int(const Entry& lhs, const Entry& rhs)> comparer;
};

template <class KeyType, class ValueType>
std::shared_ptr<EvictionPolicy<KeyType, ValueType>> LRU_POLICY(int maxEntries) {
    using Entry = CacheEntry<KeyType, ValueType>;
    return std::make_shared<EvictionPolicy<KeyType, ValueType>>(maxEntries, [](const Entry& a, const Entry& b) {
        return a.lastAccessedTime < b.lastAccessedTime   ? -1
               : b.lastAccessedTime < a.lastAccessedTime ? 1
                                                         : 0;  // an entry that was never used counts as the oldest
    });
}

template <class KeyType, class ValueType>
class CacheBuilder;

template <class KeyType, class ValueType>
class GenericCache final : public ICache<KeyType, ValueType> {
public:
    using Entry = CacheEntry<KeyType, ValueType>;
    using ValuePromise = Promise<ValueType>;

    ValuePromise get(const KeyType& key) override {
        Instant now = TimeUtil::systemNow();
        if (auto* found = data.get(key)) {
            std::shared_ptr<Entry> entry = *found;
            entry->lastAccessedTime = now;
            if (entry->maxTimeToLive && entry->valueUpdatedTime &&
                (now < *entry->valueUpdatedTime ||  // the device's clock was set back
                 now >= *entry->valueUpdatedTime + *entry->maxTimeToLive))
                return loadValue(entry);
            if (retriesFailures && entry->loaderPromise && entry->loaderPromise->isRejected()) return loadValue(entry);
            if (entry->loaderPromise) return *entry->loaderPromise;
            if (entry->value) return ValuePromise::resolved(*entry->value);
            return missing("Value not found for key " + textOf(key));
        }
        if (!valueLoader && !batchLoader)
            return missing("Value not found for key " + textOf(key) + " and no loader was specified");
        processEviction();
        return loadValue(insert(key, now));
    }

    void set(const KeyType& key, ValueType value) override {
        auto* found = data.get(key);
        if (!found) processEviction();
        Instant now = TimeUtil::systemNow();
        auto entry = found ? *found : insert(key, now);
        entry->lastAccessedTime = now;
        entry->loaderPromise = ValuePromise::resolved(std::move(value));
    }

    void invalidate(const KeyType& key) override { data.erase(key); }

private:
    friend class CacheBuilder<KeyType, ValueType>;

    static ValuePromise missing(std::string message) {
        return ValuePromise::rejected(std::runtime_error(std::move(message)));
    }

    static std::string textOf(const KeyType& key) {
        if constexpr (std::is_enum_v<KeyType>)
            return std::string(enumText(key));
        else if constexpr (requires(std::ostringstream & out) { out << key; }) {
            std::ostringstream out;
            out << key;
            return out.str();
        } else
            return typeid(KeyType).name();
    }

    std::shared_ptr<Entry> insert(const KeyType& key, Instant now) {
        auto entry = std::make_shared<Entry>(Entry{key});
        entry->lastAccessedTime = now;
        data[key] = entry;
        return entry;
    }

    ValuePromise loadValue(const std::shared_ptr<Entry>& entry) {
        entry->valueUpdatedTime.reset();
        entry->maxTimeToLive.reset();
        ValuePromise load;
        entry->loaderPromise = load;
        if (valueLoader)
            valueLoader(entry->key, load);
        else
            batchLoader->load(entry->key, load);
        // Uses the promise that is in the entry now, because the loader may have called `set`.
        entry->loaderPromise
            ->then(detached([held = std::weak_ptr(entry), lifetime = maxTimeToLiveFxn](const ValueType& value) {
                auto entry = held.lock();  // the entry owns the promise, and may have left the cache
                if (!entry) return;
                entry->value = value;
                entry->loaderPromise.reset();
                entry->valueUpdatedTime = TimeUtil::systemNow();
                if (lifetime) entry->maxTimeToLive = lifetime(entry->key, value);
            }))
            .orTold();
        return load;
    }

    // Frees a quarter of the room at once, so that a full cache need not sort its entries each time.
    void processEviction() {
        int count = int(data.size());
        if (!evictionPolicy || count < evictionPolicy->maxEntries) return;
        int excess = std::max(1, count - evictionPolicy->maxEntries + int(evictionPolicy->maxEntries * 0.25));
        std::vector<std::shared_ptr<Entry>> entries;
        for (auto& [key, entry] : data) entries.push_back(entry);
        std::ranges::stable_sort(entries, [this](auto& a, auto& b) { return evictionPolicy->comparer(*a, *b) < 0; });
        for (int i = 0; i < excess && i < count; ++i) data.at(entries[i]->key) = nullptr;
        data.eraseIf([](auto& each) { return !each.second; });
    }

    OrderedMap<KeyType, std::shared_ptr<Entry>> data;
    std::function<void(const KeyType&, ValuePromise)> valueLoader;
    std::unique_ptr<BatchLoader<KeyType, ValueType>> batchLoader;
    std::function<Duration(const KeyType&, const ValueType&)> maxTimeToLiveFxn;
    std::shared_ptr<EvictionPolicy<KeyType, ValueType>> evictionPolicy;
    bool retriesFailures = false;
};

template <class KeyType, class ValueType>
class CacheBuilder {
public:
    using ValueLoaderFxn = std::function<void(const KeyType&, Promise<ValueType>)>;
    using BatchLoaderFxn = typename BatchLoader<KeyType, ValueType>::Function;

    CacheBuilder& setValueLoader(ValueLoaderFxn loader) {
        return refuseTwo(batchLoader != nullptr), valueLoader = std::move(loader), *this;
    }
    CacheBuilder& setBatchLoader(BatchLoaderFxn loader, float maxDelay, int maxItems) {
        refuseTwo(valueLoader != nullptr);
        batchLoader = std::move(loader), maxBatchDelay = maxDelay, maxBatchItems = maxItems;
        return *this;
    }
    CacheBuilder& setMaxTimeToLive(Duration duration) {
        return setMaxTimeToLiveFxn([duration](const KeyType&, const ValueType&) { return duration; });
    }
    CacheBuilder& setMaxTimeToLiveFxn(std::function<Duration(const KeyType&, const ValueType&)> function) {
        return maxTimeToLiveFxn = std::move(function), *this;
    }
    CacheBuilder& setEvictionPolicy(std::shared_ptr<EvictionPolicy<KeyType, ValueType>> policy) {
        return evictionPolicy = std::move(policy), *this;
    }
    CacheBuilder& retryFailures() { return retriesFailures = true, *this; }

    std::unique_ptr<ICache<KeyType, ValueType>> build() const {
        auto cache = std::make_unique<GenericCache<KeyType, ValueType>>();
        cache->valueLoader = valueLoader;
        if (batchLoader)
            cache->batchLoader =
                std::make_unique<BatchLoader<KeyType, ValueType>>(batchLoader, maxBatchDelay, maxBatchItems);
        cache->maxTimeToLiveFxn = maxTimeToLiveFxn;
        cache->evictionPolicy = evictionPolicy;
        cache->retriesFailures = retriesFailures;
        return cache;
    }

private:
    static void refuseTwo(bool hasOther) {
        if (hasOther) throw std::logic_error("ValueLoader and BatchLoader are mutually exclusive");
    }
    ValueLoaderFxn valueLoader;
    BatchLoaderFxn batchLoader;
    float maxBatchDelay = 0;
    int maxBatchItems = 0;
    std::function<Duration(const KeyType&, const ValueType&)> maxTimeToLiveFxn;
    std::shared_ptr<EvictionPolicy<KeyType, ValueType>> evictionPolicy;
    bool retriesFailures = false;
};

}

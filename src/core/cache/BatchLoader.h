#pragma once
#include <functional>
#include <memory>

#include "core/collections/OrderedSet.h"
#include "core/tasks/AutoPromiseTimer.h"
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

}

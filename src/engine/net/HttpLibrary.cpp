/*
 * Runs HTTP exchanges with libcurl on one background thread and hands the results to the game's
 * thread. send() queues a Transfer and wakes the thread; run() starts it, lets curl move the bytes
 * and notices its end. Pieces and results go back as messages through the Inbox, and their
 * handlers call onData and settle the promise on the game's side. Mutexes guard the two queues,
 * while `running` and the curl multi handle belong to the thread until it is joined.
 */
#include <curl/curl.h>

#include <atomic>
#include <thread>

#include "engine/net/Network.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// Pieces that the game has not taken yet; then the download pauses. More than one a frame would cost the game
// milliseconds while the disk is busy.
constexpr int mostFragmentsWaiting = 1;

// The caller's side: used on the game's thread only.
struct Caller {
    HttpRequest request;
    Promise<HttpResponse> promise;
    std::optional<std::stop_callback<std::function<void()>>> onCancel;

    void finish(HttpResponse response) {
        // From here on a late cancel queues no further message.
        onCancel.reset();
        // The message of a cancel and the one from the thread can both come; the first settles the
        // promise, the other is dropped.
        if (!promise.isPending()) return;
        // A cancel that comes after the download ended but before the game heard of it still
        // counts.
        if (request.cancel.stop_requested()) response = {.end = HttpEnd::Aborted};
        promise.resolve(std::move(response));
    }
};

// Shared by the thread and the messages under way to the game. Whoever lets go last frees the curl
// handle, so it must have left the multi handle by then.
struct Transfer {
    std::shared_ptr<Caller> caller;  // its request does not change any more
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    HttpResponse response;
    // Bytes that do not fill a whole piece yet.
    std::string fragment;
    // Raised by the thread, lowered by the game.
    std::atomic<int> fragmentsWaiting = 0;
    std::atomic<bool> isRefused = false;  // the game threw at a fragment
    bool isPaused = false;

    bool isCancelled() const { return isRefused || caller->request.cancel.stop_requested(); }

    ~Transfer() {
        curl_slist_free_all(headers);
        if (handle) curl_easy_cleanup(handle);
    }
};

}

// What the thread has for the game. Handed over at the start of a frame, or when somebody cannot wait for it.
class Inbox {
public:
    explicit Inbox(World& world) : world(world) {}
    void add(std::function<void()> message) {
        {
            std::lock_guard lock(mutex);
            messages.push_back(std::move(message));
        }
        // Each message posts a task, but the first task to run empties the queue and the others
        // find nothing. The weak pointer turns a task into nothing once the inbox is gone.
        world.post([state = std::weak_ptr(alive)] {
            if (auto inbox = state.lock()) (*inbox)->deliver();
        });
    }
    void deliver() {
        for (;;) {  // a handler may hold the frame in turn, and hands over the rest
            std::function<void()> next;
            {
                std::lock_guard lock(mutex);
                if (messages.empty()) return;
                next = std::move(messages.front());
                messages.pop_front();
            }
            // Runs without the lock, so that the thread can add more meanwhile and the handler can
            // send requests itself.
            next();
        }
    }

private:
    World& world;
    std::mutex mutex;
    std::deque<std::function<void()>> messages;
    std::shared_ptr<Inbox*> alive = std::make_shared<Inbox*>(this);
};

class SystemLink::HttpThread {
public:
    explicit HttpThread(World& world)
        : inbox(world), multi(curl_multi_init()), thread([this](std::stop_token ending) { run(ending); }) {}
    // The thread has to end before `running` is touched here. Each handle then leaves the multi
    // handle before its Transfer cleans it up, and the multi handle goes last.
    ~HttpThread() {
        thread.request_stop();
        curl_multi_wakeup(multi);
        thread.join();
        for (auto& transfer : running) curl_multi_remove_handle(multi, transfer->handle);
        running.clear();
        curl_multi_cleanup(multi);
    }

    Promise<HttpResponse> send(HttpRequest request) {
        auto transfer = std::make_shared<Transfer>();
        transfer->caller = std::make_shared<Caller>();
        transfer->caller->request = std::move(request);
        auto promise = transfer->caller->promise;
        std::stop_token cancel = transfer->caller->request.cancel;
        // The callback runs on whichever thread asks for the stop, or right here if that has
        // happened already, so it only queues a message. It holds the caller weakly, because the
        // caller owns the callback and would otherwise keep itself alive.
        if (cancel.stop_possible())
            transfer->caller->onCancel.emplace(cancel, [&inbox = inbox, weak = std::weak_ptr(transfer->caller)] {
                if (auto caller = weak.lock()) inbox.add([caller] { caller->finish({.end = HttpEnd::Aborted}); });
            });
        {
            std::lock_guard lock(mutex);
            added.push_back(std::move(transfer));
        }
        curl_multi_wakeup(multi);
        return promise;
    }
    void deliver() { inbox.deliver(); }

private:
    using Pointer = std::shared_ptr<Transfer>;

    void run(std::stop_token ending) {
        while (!ending.stop_requested()) {
            for (Pointer& transfer : takeAdded()) begin(transfer);
            for (std::size_t i = 0; i < running.size(); ++i) {
                Transfer& transfer = *running[i];
                // finish() erases the entry, so i steps back to meet the one that moves into its
                // place. At 0 it wraps around, and ++i brings it back to 0.
                if (transfer.isCancelled())
                    finish(running[i--], HttpEnd::Aborted, "");
                else if (transfer.isPaused && transfer.fragmentsWaiting < mostFragmentsWaiting) {
                    // Cleared before the call, since curl may hand over the held data from within
                    // it and takeBody may pause again; clearing afterwards would lose that pause.
                    transfer.isPaused = false;
                    curl_easy_pause(transfer.handle, CURLPAUSE_CONT);
                }
            }
            int count = 0;
            curl_multi_perform(multi, &count);
            while (CURLMsg* message = curl_multi_info_read(multi, &count)) {
                if (message->msg != CURLMSG_DONE) continue;
                CURLcode result = message->data.result;  // the message goes with its handle
                auto found =
                    std::ranges::find(running, message->easy_handle, [](Pointer& each) { return each->handle; });
                if (found != running.end())
                    finish(*found, endOf(result, message->easy_handle), curl_easy_strerror(result));
            }
            // The game takes a piece without waking this thread, so a paused download is looked at
            // again after 5 ms at most.
            const bool isAnyPaused = std::ranges::any_of(running, [](Pointer& each) { return each->isPaused; });
            // ms. New requests and what arrives end the wait; a cancelled or refused download is noticed after it.
            int longestWait = isAnyPaused ? 5 : running.empty() ? 1000 : 50;
            curl_multi_poll(multi, nullptr, 0, longestWait, nullptr);
        }
    }

    std::vector<Pointer> takeAdded() {
        std::lock_guard lock(mutex);
        // The lock covers just the swap; send() does not wait while curl sets up the new requests.
        return std::exchange(added, {});
    }

    // curl has one code for all time-outs. A limit that strikes during the encryption handshake
    // gives ConnectTimedOut, one that strikes while waiting for the answer gives TimedOut.
    static HttpEnd endOf(CURLcode result, CURL* handle) {
        if (result == CURLE_OK) return HttpEnd::Finished;
        if (result != CURLE_OPERATION_TIMEDOUT) return HttpEnd::Failed;
        curl_off_t sent = 0;
        curl_easy_getinfo(handle, CURLINFO_PRETRANSFER_TIME_T,
                          &sent);  // 0 until the connection stands, with its encryption
        return sent == 0 ? HttpEnd::ConnectTimedOut : HttpEnd::TimedOut;
    }

    void begin(Pointer transfer) {
        // curl keeps a bare pointer to the body of a POST, so the request has to stay in place,
        // unchanged, until the handle is removed.
        const HttpRequest& request = transfer->caller->request;
        CURL* handle = transfer->handle = curl_easy_init();
        running.push_back(transfer);
        auto set = [handle](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
        auto milliseconds = [](Duration time) {
            // Rounded up, because 0 would not mean "at once" to curl but its default or no limit:
            // 0.3 ms becomes 1.
            return long(std::chrono::ceil<std::chrono::milliseconds>(time).count());
        };
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_PROXY, "");
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_SSL_VERIFYPEER, 1L);
        set(CURLOPT_SSL_VERIFYHOST, 2L);
        set(CURLOPT_CONNECTTIMEOUT_MS, milliseconds(request.connectTimeout));
        if (request.timeout) set(CURLOPT_TIMEOUT_MS, milliseconds(*request.timeout));
        // curl counts this one in whole seconds: 2500 ms become 2. At least 1, as 0 would switch
        // the check off.
        if (request.stallTimeout) {
            set(CURLOPT_LOW_SPEED_LIMIT, 1L);
            set(CURLOPT_LOW_SPEED_TIME, std::max(1L, milliseconds(*request.stallTimeout) / 1000));
        }
        if (request.method == HttpMethod::POST) {
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.data());
            transfer->headers = curl_slist_append(transfer->headers, "Expect:");  // no round trip before a large body
        }
        // curl sends an empty header only when it is written as "name;". With "name:" it would
        // leave the header out.
        for (auto& [name, value] : request.headers)
            transfer->headers =
                curl_slist_append(transfer->headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
        set(CURLOPT_HTTPHEADER, transfer->headers);
        set(CURLOPT_BUFFERSIZE, long(HttpRequest::fragmentSize));
        set(CURLOPT_HEADERDATA, transfer.get());
        set(
            CURLOPT_HEADERFUNCTION, +[](char* line, std::size_t, std::size_t size, void* to) {
                // The plus sign turns the lambda into a plain function pointer, which the variadic
                // curl_easy_setopt needs.
                takeHeader(*static_cast<Transfer*>(to), {line, size});
                return size;
            });
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_WRITEDATA, transfer.get());
        set(
            CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, void* to) -> std::size_t {
                auto& transfer = *static_cast<Transfer*>(to);
                // The write callback gets a single pointer, taken by the transfer, so the
                // HttpThread travels as the handle's private data.
                HttpThread* self = nullptr;
                curl_easy_getinfo(transfer.handle, CURLINFO_PRIVATE, &self);
                return self->takeBody(transfer, {data, size});
            });
        curl_multi_add_handle(multi, handle);
    }

    static void takeHeader(Transfer& transfer, std::string_view line) {
        if (line.starts_with("HTTP/")) {  // the last answer counts, not an interim one
            transfer.response.headers.clear();
            return;
        }
        std::size_t colon = line.find(':');
        // The blank line that ends the headers has no colon.
        if (colon == line.npos) return;
        std::string_view value = line.substr(colon + 1);
        while (!value.empty() && (value.front() == ' ' || value.front() == '\t')) value.remove_prefix(1);
        while (!value.empty() && std::string_view(" \t\r\n").find(value.back()) != std::string_view::npos)
            value.remove_suffix(1);
        transfer.response.headers.add(std::string(line.substr(0, colon)), std::string(value));
    }

    std::size_t takeBody(Transfer& transfer, std::string_view data) {
        if (!transfer.caller->request.onData) {
            transfer.response.body += data;
            return data.size();
        }
        // Has to come before anything is stored: after a pause curl hands over the same bytes
        // again, and they would count twice.
        if (transfer.fragmentsWaiting >= mostFragmentsWaiting) {
            transfer.isPaused = true;
            return CURL_WRITEFUNC_PAUSE;
        }
        transfer.fragment += data;
        // With 200 KiB kept and 100 KiB new, one piece of 256 KiB goes out and 44 KiB stay.
        while (transfer.fragment.size() >= HttpRequest::fragmentSize) {
            std::string rest = transfer.fragment.substr(HttpRequest::fragmentSize);
            transfer.fragment.resize(HttpRequest::fragmentSize);
            deliver(transfer, std::exchange(transfer.fragment, std::move(rest)));
        }
        return data.size();
    }

    void readStatus(Transfer& transfer) {
        long status = 0;
        curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
        transfer.response.status = int(status);
    }

    void deliver(Transfer& transfer, std::string fragment) {
        readStatus(transfer);
        // Counted before the message is queued, so the game cannot lower it first.
        ++transfer.fragmentsWaiting;
        // curl's callback knows only a bare pointer. The owning one is looked up in `running`, so
        // the transfer must still be listed there.
        Pointer self = *std::ranges::find(running, &transfer, [](Pointer& each) { return each.get(); });
        inbox.add([transfer = std::move(self), head = transfer.response, fragment = std::move(fragment)] {
            Caller& caller = *transfer->caller;
            // Lowered even when the piece is dropped below, and before the handler runs, so the
            // next piece can download meanwhile.
            --transfer->fragmentsWaiting;
            if (!caller.promise.isPending() || caller.request.cancel.stop_requested()) return;
            try {
                caller.request.onData(head, fragment);
            } catch (...) {
                // The thread sees this in its next round and ends the download. Its final message
                // then finds the promise settled.
                transfer->isRefused = true;
                caller.onCancel.reset();
                caller.promise.reject(Failure::current());
            }
        });
    }

    // Takes the pointer by value, as callers pass an element of `running`, which is erased on the
    // way.
    void finish(Pointer transfer, HttpEnd end, std::string error) {
        readStatus(*transfer);
        // The short last piece, queued ahead of the result so that onData sees it first. A failed
        // download hands over what it got, too.
        if (!transfer->fragment.empty() && end != HttpEnd::Aborted)
            deliver(*transfer, std::exchange(transfer->fragment, {}));
        // Before the message goes out: after that the game's thread may drop the last owner and
        // with it the handle.
        curl_multi_remove_handle(multi, transfer->handle);
        std::erase(running, transfer);
        transfer->response.end = end;
        if (end != HttpEnd::Finished) transfer->response.error = std::move(error);
        inbox.add([transfer = std::move(transfer)] { transfer->caller->finish(std::move(transfer->response)); });
    }

    Inbox inbox;
    CURLM* multi;
    std::vector<Pointer> running;  // of the thread
    std::mutex mutex;
    std::vector<Pointer> added;
    // Declared last, because run() starts at once and uses the members above.
    std::jthread thread;
};

void SystemLink::deliver() {
    if (http) http->deliver();
}
// HttpThread is complete only in this file, so the delete has to stand here.
void SystemLink::End::operator()(HttpThread* thread) const { delete thread; }

Promise<HttpResponse> SystemLink::send(HttpRequest request) {
    // Once per process, before the first thread and handle use curl.
    static const bool isReady = curl_global_init(CURL_GLOBAL_ALL) == CURLE_OK;
    (void)isReady;
    if (!http) http.reset(new HttpThread(world));
    return http->send(std::move(request));
}

}

/*
 * Compresses queued pictures to VP8 on a thread of its own and hands the results to a FilmFile.
 * The caller's side puts pictures into `waiting` or sets `end`, both under the mutex, and wakes
 * the thread in Work::run. That thread takes one picture at a time, lets Encoder convert and
 * compress it, and completes the film once `end` is set and nothing waits any more. Destroying the
 * writer sets `isStopped` instead, which drops what still waits.
 */
#include <vpx/vp8cx.h>
#include <vpx/vpx_encoder.h>

#include <condition_variable>
#include <thread>

#include "engine/film/FilmWriter.h"

namespace engine {

namespace {

// At 1280 by 720 a picture takes 3.7 MB, so a full queue holds about 29 MB, or a quarter of a
// second of film.
constexpr std::size_t mostWaiting = 8;            // pictures
constexpr double wholePictureEvery = 3;           // seconds: so far apart are the places where a player may begin
constexpr double bitsPerPoint = 0.1;              // of one picture: grass and sky need few
constexpr int picturesPerSecond = 30, speed = 8;  // 0 to 16: quicker and coarser
constexpr unsigned coarsest = 40;                 // of 63: when all changes at once, coarser pictures fall into squares

class Encoder {
public:
    Encoder(int width, int height) : width(width), height(height) {
        vpx_codec_enc_cfg_t settings;
        vpx_codec_enc_config_default(vpx_codec_vp8_cx(), &settings, 0);
        settings.g_w = unsigned(width), settings.g_h = unsigned(height);
        settings.g_timebase = {1, 1000};
        settings.g_threads = 1;  // more would spin while they wait for each other, and hold up the game
        // In kilobits a second: 1280 * 720 * 30 * 0.1 / 1000 gives 2764.
        settings.rc_target_bitrate = unsigned(width * height * picturesPerSecond * bitsPerPoint / 1000);
        settings.rc_max_quantizer = coarsest;
        if (vpx_codec_enc_init(&codec, vpx_codec_vp8_cx(), &settings, 0) != VPX_CODEC_OK)
            throw std::runtime_error("no film can be made here");
        vpx_codec_control(&codec, VP8E_SET_CPUUSED, speed);
        vpx_img_alloc(&image, VPX_IMG_FMT_I420, unsigned(width), unsigned(height), 16);
    }
    ~Encoder() {
        vpx_img_free(&image);
        vpx_codec_destroy(&codec);
    }
    Encoder& operator=(Encoder&&) = delete;

    void encode(const FilmPicture& picture, FilmFile& film) {
        take(picture.points);
        const auto time = std::int64_t(picture.seconds * 1000);
        // `nextWhole` begins at 0, so the first picture is forced to be whole. One at 3.02 seconds
        // is the next, and moves the mark to 6.02.
        const bool isWhole = picture.seconds >= nextWhole;
        if (isWhole) nextWhole = picture.seconds + wholePictureEvery;
        // Times are in milliseconds, as set by the timebase, and must grow from picture to
        // picture.
        vpx_codec_encode(&codec, &image, time, 1000 / picturesPerSecond, isWhole ? VPX_EFLAG_FORCE_KF : 0,
                         VPX_DL_REALTIME);
        vpx_codec_iter_t next = nullptr;
        while (const vpx_codec_cx_pkt_t* packet = vpx_codec_get_cx_data(&codec, &next)) {
            if (packet->kind != VPX_CODEC_CX_FRAME_PKT) continue;
            // The bytes belong to the codec and last until the next picture is encoded. The kind
            // is read from the packet, as the encoder may also choose whole pictures by itself.
            const auto& frame = packet->data.frame;
            film.add({static_cast<const char*>(frame.buf), frame.sz}, frame.pts,
                     frame.flags & VPX_FRAME_IS_KEY ? FilmFile::Picture::Whole : FilmFile::Picture::Change);
        }
    }

private:
    // Films keep brightness for each point and colour for four together, both in narrower bounds (BT.601).
    void take(const std::vector<std::uint8_t>& points) {
        for (int y = 0; y < height; ++y) {
            // Films begin at the top, these pictures at the bottom: row 0 of the film comes from
            // row height - 1.
            const std::uint8_t* from = &points[std::size_t(height - 1 - y) * std::size_t(width) * 4];
            std::uint8_t* to = image.planes[VPX_PLANE_Y] + y * image.stride[VPX_PLANE_Y];
            // White gives (220 * 255 + 128) >> 8 = 219, plus 16 is 235; black gives 16.
            for (int x = 0; x < width; ++x, from += 4)
                to[x] = std::uint8_t(((66 * from[0] + 129 * from[1] + 25 * from[2] + 128) >> 8) + 16);
        }
        for (int y = 0; y < height / 2; ++y) {
            // Two rows make one row of colour: with a height of 720, row 0 comes from rows 718 and
            // 719. Even sizes leave no point over.
            const std::uint8_t* lower = &points[std::size_t(height - 2 - 2 * y) * std::size_t(width) * 4];
            const std::uint8_t* upper = lower + std::size_t(width) * 4;
            std::uint8_t* blue = image.planes[VPX_PLANE_U] + y * image.stride[VPX_PLANE_U];
            std::uint8_t* red = image.planes[VPX_PLANE_V] + y * image.stride[VPX_PLANE_V];
            for (int x = 0; x < width / 2; ++x, lower += 8, upper += 8) {
                auto mean = [&](int part) {
                    return (lower[part] + lower[part + 4] + upper[part] + upper[part + 4]) / 4;
                };
                const int r = mean(0), g = mean(1), b = mean(2);
                // Greys cancel out to 128 in both. Pure red gives 90 here and 240 below.
                blue[x] = std::uint8_t(((-38 * r - 74 * g + 112 * b + 128) >> 8) + 128);
                red[x] = std::uint8_t(((112 * r - 94 * g - 18 * b + 128) >> 8) + 128);
            }
        }
    }

    int width, height;
    vpx_codec_ctx_t codec{};
    vpx_image_t image{};
    double nextWhole = 0;
};

}

struct FilmWriter::Work {
    Work(const std::filesystem::path& file, int width, int height)
        : film(file, width, height), encoder(width, height), thread([this] { run(); }) {}
    ~Work() {
        {
            // Without the mutex the flag could be set after the thread has looked at it but before
            // it sleeps, and the wake-up would be lost.
            std::lock_guard lock(mutex);
            isStopped = true;
        }
        changed.notify_one();
        thread.join();
    }

    void run() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return isStopped || !waiting.empty() || end; });
            // The order matters: a stop wins over waiting pictures, and `end` counts once none are
            // left.
            if (isStopped) return;
            if (waiting.empty()) break;
            const FilmPicture picture = std::move(waiting.front());
            waiting.pop_front();
            // Encoding runs unlocked, so that add need not wait for it.
            lock.unlock();
            encoder.encode(picture, film);
            lock.lock();
        }
        // The mutex is held from here until the return, so `done` must not call this writer.
        std::string error;
        try {
            film.finish(std::int64_t(*end * 1000));
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        done(error);
    }

    FilmFile film;
    Encoder encoder;
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<FilmPicture> waiting;
    std::optional<double> end;
    std::function<void(const std::string&)> done;
    bool isStopped = false;
    std::thread thread;  // the last one: it begins when all else is there
};

FilmWriter::FilmWriter(const std::filesystem::path& file, int width, int height)
    : work(std::make_unique<Work>(file, width, height)) {}
FilmWriter::~FilmWriter() = default;

void FilmWriter::add(FilmPicture picture) {
    {
        std::lock_guard lock(work->mutex);
        // Drops the picture rather than wait, when eight are queued or the film has been ended.
        if (work->end || work->waiting.size() >= mostWaiting) return;
        work->waiting.push_back(std::move(picture));
    }
    work->changed.notify_one();
}

void FilmWriter::finish(double seconds, std::function<void(const std::string&)> done) {
    {
        std::lock_guard lock(work->mutex);
        // The first call counts; the `done` of a later one is not called.
        if (work->end) return;
        work->done = std::move(done);
        work->end = seconds;
    }
    work->changed.notify_one();
}

}

#include "engine/draw/Texture.h"

#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <future>
#include <unordered_map>
#include <unordered_set>

#include "engine/Log.h"
#include "engine/Worker.h"
#include "engine/draw/Decoding.h"
#include "engine/draw/TexturePage.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"

namespace engine {
namespace {

constexpr int pageSize = 2048;
constexpr int largestShared = pageSize * pageSize / 6;  // in pixels; a backdrop would waste most of a shared page
constexpr double coarseScreen = 1.15;                   // pixels per unit; up to here, dense art is halved
constexpr double forEver = 3600;

std::size_t bytesOf(int width, int height) { return std::size_t(width) * height * 4; }

Pixels decoded(std::string_view bytes, int shrink) {
    Pixels pixels = decodePicture(bytes);
    if (shrink == 2) pixels.halve();
    return pixels;
}

}  // namespace

TexturePage::TexturePage(int width, int height, const void* pixels)
    : width(width), height(height), context(gl.context), empty{{0, 0, width, height}} {
    gl.GenTextures(1, &texture);
    gl.BindTexture(GL_TEXTURE_2D, texture);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    revise();
}

void TexturePage::revise() { revision = ++gl.revisions; }

void TexturePage::keepSharp() {
    gl.BindTexture(GL_TEXTURE_2D, texture);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

TexturePage::~TexturePage() {
    if (context == gl.context) gl.DeleteTextures(1, &texture);
}

// Takes the room from the empty area that fits most tightly. What is left of that becomes two areas, cut so that the
// wider one keeps its full length.
std::optional<TexturePage::Area> TexturePage::take(int w, int h) {
    std::size_t best = empty.size();
    int least = pageSize + 1;
    for (std::size_t i = 0; i < empty.size(); ++i) {
        const int over = std::min(empty[i].width - w, empty[i].height - h);
        if (over < 0 || over >= least) continue;
        least = over;
        best = i;
        if (over == 0) break;
    }
    if (best == empty.size()) return std::nullopt;
    const Area area = empty[best];
    empty[best] = empty.back();
    empty.pop_back();
    const int right = area.width - w, above = area.height - h;
    const bool tall = right > above;
    if (right > 0) empty.push_back({area.x + w, area.y, right, tall ? area.height : h});
    if (above > 0) empty.push_back({area.x, area.y + h, tall ? w : area.width, above});
    ++taken;
    return Area{area.x, area.y, w, h};
}

void TexturePage::giveBack(Area area) {
    if (--taken <= 0) {
        empty = {{0, 0, width, height}};
        return;
    }
    // Merges the area with empty neighbours of the same width or height, so that larger pictures find room again.
    for (std::size_t i = 0; i < empty.size();) {
        const Area other = empty[i];
        const bool beside = other.y == area.y && other.height == area.height &&
                            (other.x + other.width == area.x || area.x + area.width == other.x);
        const bool stacked = other.x == area.x && other.width == area.width &&
                             (other.y + other.height == area.y || area.y + area.height == other.y);
        if (!beside && !stacked) {
            ++i;
            continue;
        }
        area = {std::min(area.x, other.x), std::min(area.y, other.y), beside ? area.width + other.width : area.width,
                stacked ? area.height + other.height : area.height};
        empty[i] = empty.back();
        empty.pop_back();
        i = 0;
    }
    empty.push_back(area);
}

void TexturePage::fill(Area area, const std::uint8_t* pixels) {
    revise();
    gl.BindTexture(GL_TEXTURE_2D, texture);
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

Frame Frame::cut(const Rect& part) const {
    if (!place || original.width <= 0 || original.height <= 0) return {};
    Frame piece = *this;
    const float perX = (right - left) / float(original.width), perY = (bottom - top) / float(original.height);
    piece.left = left + float(part.x) * perX;
    piece.right = left + float(part.right()) * perX;
    piece.top = top + float(part.y) * perY;
    piece.bottom = top + float(part.top()) * perY;
    piece.original = {part.width, part.height};
    return piece;
}

bool Frame::isSolid() const { return place && place->solid; }

struct Textures::Impl {
    struct Known {
        Frame frame;
        std::uint64_t asked;
    };
    struct Awaited {
        std::string path;
        std::shared_ptr<TexturePlace> place;
        int width, height;
        std::future<Pixels> pixels;
    };

    // A picture made in memory. Its pixels are kept for renew(), as no file has them.
    struct Made {
        std::weak_ptr<TexturePlace> place;
        Pixels pixels;
    };

    bool halves, ahead = false;
    std::unordered_map<std::string, Known> byPath;
    std::uint64_t asks = 0;
    std::unordered_set<std::string> missing;
    std::vector<std::shared_ptr<TexturePage>> pages;  // each shared by many pictures
    std::vector<std::weak_ptr<TexturePage>> singles;
    std::vector<Awaited> awaited;
    std::vector<Made> made;
    std::vector<std::uint8_t> rimmed;
    Worker worker;

    // Whether only this table holds the picture: no frame, no piece cut from it, and no decoding.
    static bool isUnused(const Known& known) { return known.frame.place.use_count() == 1; }

    void dropEmptyPages() {
        std::erase_if(pages, [](const auto& page) { return page.use_count() == 1; });
        std::erase_if(singles, [](const auto& page) { return page.expired(); });
    }

    bool dropOldestUnused() {
        auto oldest = byPath.end();
        for (auto it = byPath.begin(); it != byPath.end(); ++it) {
            if (isUnused(it->second) && (oldest == byPath.end() || it->second.asked < oldest->second.asked))
                oldest = it;
        }
        if (oldest == byPath.end()) return false;
        byPath.erase(oldest);
        dropEmptyPages();
        return true;
    }

    bool settleOnSharedPage(TexturePlace& place, int width, int height) const {
        for (const auto& page : pages) {
            if (page->context != gl.context) continue;
            if (const auto area = page->take(width, height)) {
                place.settle(page, *area, 1);
                return true;
            }
        }
        return false;
    }

    // Has the worker read and decode the file, and prepare the pixels as the page takes them: halved if need be, and
    // with a rim on a shared page.
    void decodeLater(const std::string& path, const std::shared_ptr<TexturePlace>& place, int width, int height,
                     int shrink) {
        const bool withRim = place->rim > 0;
        const auto task =
            std::make_shared<std::packaged_task<Pixels()>>([file = files.fullPath(path), shrink, withRim] {
                Pixels pixels = decoded(Files().read(file), shrink);
                if (withRim && !pixels.bytes.empty())
                    copyWithRim(pixels.width, pixels.height, std::exchange(pixels.bytes, {}).data(), pixels.bytes);
                return pixels;
            });
        place->filled = place->hurried = false;
        awaited.push_back({path, place, width, height, task->get_future()});
        worker.add(place.get(), [task] { (*task)(); });
    }

    void takeIn(Awaited& picture) {
        const Pixels pixels = picture.pixels.get();
        TexturePlace& place = *picture.place;
        if (pixels.width != picture.width || pixels.height != picture.height)
            return log("Picture broken: {}", picture.path);
        if (place.page->context == gl.context) place.page->fill(place.area, pixels.bytes.data());
        place.filled = true;
        place.solid = pixels.solid;
    }
};

Textures::Textures(double pixelsPerUnit)
    : read([](const std::string& path) { return files.read(path); }), impl(new Impl{pixelsPerUnit <= coarseScreen}) {}

Textures::~Textures() = default;

Frame Textures::frame(const std::string& path) {
    if (path.empty()) return {};
    if (const auto known = impl->byPath.find(path); known != impl->byPath.end()) {
        known->second.asked = ++impl->asks;
        return known->second.frame;
    }
    Frame frame;
    frame.place = std::make_shared<TexturePlace>();
    const auto size = load(path, frame.place);
    if (!size) return {};
    frame.original = *size;
    impl->byPath[path] = {frame, ++impl->asks};
    return frame;
}

// Loads a picture into its place. Returns its size in design units, or nothing if there is no such picture.
std::optional<Size> Textures::load(const std::string& path, const std::shared_ptr<TexturePlace>& place) {
    const std::string file = files.fullPath(path);
    auto head = impl->ahead ? pngHead(startOf(file)) : std::nullopt;
    const std::string bytes = head ? "" : read(path);
    if (!head) head = pngHead(bytes);
    const auto replaced = file.starts_with(paintedPictures) ? std::nullopt : paintedHead(path);
    const auto& measure = replaced ? replaced : head;
    const bool isFine = head && head->width >= 2 * measure->size().width;
    const int shrink = impl->halves && isFine && head->width % 2 == 0 && head->height % 2 == 0 ? 2 : 1;
    // While there is no window to draw in, the size is all that counts.
    if (head && (impl->ahead || !gl.connected)) {
        const int width = head->width / shrink, height = head->height / shrink;
        store(*place, width, height, nullptr);
        if (impl->ahead) impl->decodeLater(path, place, width, height, shrink);
        return measure->size();
    }
    if (const Pixels pixels = decoded(bytes, shrink); !pixels.bytes.empty()) {
        store(*place, pixels.width, pixels.height, pixels.bytes.data());
        place->solid = pixels.solid;
        return measure ? measure->size() : Size{double(pixels.width), double(pixels.height)};
    }
    // A miss is not remembered: the file may be downloaded later. Only its log line comes once.
    if (impl->missing.insert(path).second) log(bytes.empty() ? "Picture missing: {}" : "Picture broken: {}", path);
    return std::nullopt;
}

Frame Textures::frame(const Picture& picture) {
    if (picture.pixels.empty()) return {};
    Pixels pixels{picture.width, picture.height, picture.pixels};
    pixels.premultiply();
    const Frame frame = store(pixels.width, pixels.height, pixels.bytes.data());
    frame.place->solid = pixels.solid;
    std::erase_if(impl->made, [](const auto& known) { return known.place.expired(); });
    impl->made.push_back({frame.place, std::move(pixels)});
    return frame;
}

bool Textures::areTooCoarse(double pixelsPerUnit) const { return impl->halves && pixelsPerUnit > coarseScreen; }

void Textures::renew(double pixelsPerUnit) {
    dropUnused();
    impl->halves = pixelsPerUnit <= coarseScreen;
    for (const auto& [path, known] : impl->byPath) load(path, known.frame.place);
    for (const auto& [place, pixels] : impl->made) {
        if (const auto held = place.lock()) store(*held, pixels.width, pixels.height, pixels.bytes.data());
    }
    impl->dropEmptyPages();
}

void Textures::dropUnused() {
    receive(forEver);
    std::erase_if(impl->byPath, [](const auto& entry) { return Impl::isUnused(entry.second); });
    impl->dropEmptyPages();
}

void Textures::decodeAhead() {
    IMG_Init(IMG_INIT_PNG);  // now, or the first thread that decodes a picture would do it
    impl->ahead = true;
}

bool Textures::decodesAhead() const { return impl->ahead; }

bool Textures::receive(double patience) {
    using namespace std::chrono;
    auto& awaited = impl->awaited;
    const auto end = steady_clock::now() + duration_cast<steady_clock::duration>(duration<double>(patience));
    const auto isDecoded = [](const Impl::Awaited& picture) {
        return picture.pixels.wait_for(seconds(0)) == std::future_status::ready;
    };
    while (!awaited.empty() && steady_clock::now() < end) {
        const auto next = std::ranges::find_if(awaited, isDecoded);
        if (next == awaited.end()) {
            awaited.front().pixels.wait_until(std::min(end, steady_clock::now() + milliseconds(1)));
            continue;
        }
        impl->takeIn(*next);
        awaited.erase(next);
    }
    return awaited.empty();
}

void Textures::hurry(TexturePlace& place) {
    if (!std::exchange(place.hurried, true)) impl->worker.hurry(&place);
}

std::size_t Textures::bytes() const {
    std::size_t sum = impl->pages.size() * bytesOf(pageSize, pageSize);
    for (const auto& single : impl->singles) {
        if (const auto page = single.lock()) sum += bytesOf(page->width, page->height);
    }
    return sum;
}

Frame Textures::store(int width, int height, const std::uint8_t* pixels) {
    Frame frame;
    frame.original = {double(width), double(height)};
    frame.place = std::make_shared<TexturePlace>();
    store(*frame.place, width, height, pixels);
    return frame;
}

void Textures::store(TexturePlace& place, int width, int height, const std::uint8_t* pixels) {
    const auto madeRoomFor = [this](std::size_t more) { return bytes() + more > budget && impl->dropOldestUnused(); };
    const int w = width + 2, h = height + 2;
    if (w > pageSize || h > pageSize || w * h > largestShared) {
        while (madeRoomFor(bytesOf(width, height))) {
        }
        const auto page = std::make_shared<TexturePage>(width, height, pixels);
        impl->singles.push_back(page);
        return place.settle(page, *page->take(width, height), 0);
    }

    while (!impl->settleOnSharedPage(place, w, h)) {
        if (!madeRoomFor(bytesOf(pageSize, pageSize)))
            impl->pages.push_back(std::make_shared<TexturePage>(pageSize, pageSize, nullptr));
    }
    if (!pixels) return;
    copyWithRim(width, height, pixels, impl->rimmed);
    place.page->fill(place.area, impl->rimmed.data());
}

}  // namespace engine

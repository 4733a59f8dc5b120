#include "Painter.h"

#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <memory>
#include <optional>
#include <random>
#include <sstream>
#include <thread>

#include "Figures.h"
#include "Render.h"
#include "engine/text/Catalogue.h"

namespace fs = std::filesystem;

namespace {

// Raise this version when pictures come out differently though nothing in art/ changed.
constexpr const char* painterVersion = "4";
constexpr const char* recordName = ".painted";
constexpr int largestDense = 420'000;  // in square units; larger pictures, such as backdrops, get one pixel per unit
constexpr std::size_t pngHead = 33;

// Turns a picture grey and pale if it is off, and brightens it if it is lit. This is the same for every look.
void applyState(cairo_surface_t* surface, const Drawing& drawing) {
    if (!drawing.off && !drawing.lit) return;
    cairo_surface_flush(surface);
    unsigned char* rows = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < cairo_image_surface_get_height(surface); ++y) {
        unsigned char* pixel = rows + y * stride;
        for (int x = 0; x < cairo_image_surface_get_width(surface); ++x, pixel += 4) {
            const int alpha = pixel[3];
            const int grey = (pixel[0] * 28 + pixel[1] * 151 + pixel[2] * 77) >> 8;
            for (int i = 0; i < 3; ++i) {
                if (drawing.off) pixel[i] = static_cast<unsigned char>((pixel[i] + grey * 5) / 6 * 7 / 8 + alpha / 10);
                if (drawing.lit)
                    pixel[i] = static_cast<unsigned char>(std::min(alpha, pixel[i] * 110 / 100 + alpha / 40));
            }
        }
    }
    cairo_surface_mark_dirty(surface);
}

int densityOf(const Drawing& drawing, int wanted) {
    const bool large = drawing.width * drawing.height > largestDense || std::max(drawing.width, drawing.height) > 1000;
    return large || drawing.blurry ? 1 : wanted;
}

// Stores the pixels per unit in a chunk of the PNG, right behind its header.
std::string withDensity(std::string png, int density) {
    const auto bytes = [](unsigned long n) { return std::string{char(n >> 24), char(n >> 16), char(n >> 8), char(n)}; };
    const std::string chunk = "pHYs" + bytes(density) + bytes(density) + '\0';
    const auto check = crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), uInt(chunk.size()));
    return png.insert(pngHead, bytes(chunk.size() - 4) + chunk + bytes(check));
}

double densityIn(const std::string& png) { return png.substr(pngHead + 4, 4) == "pHYs" ? png.at(pngHead + 11) : 1; }

// Saves the picture as a PNG, even if its name ends in .jpg: readers go by the content.
void savePicture(Studio& studio, const Drawing& drawing, int density, const fs::path& file) {
    const Surface surface = render(studio.withIcons(drawing.svg), drawing.width * density, drawing.height * density);
    applyState(surface.get(), drawing);
    const std::string png = asPng(surface.get());
    fs::create_directories(file.parent_path());
    const fs::path unfinished = file.string() + ".part";
    if (!(std::ofstream(unfinished, std::ios::binary) << (density > 1 ? withDensity(png, density) : png)).flush())
        throw PaintError("can't write " + file.string());
    fs::rename(unfinished, file);
}

// The files that one line of a book makes: for a figure its sheet, its atlas and its model file.
std::vector<fs::path> filesOf(const fs::path& file) {
    if (!isFigure(file)) return {file};
    return {fs::path(file).replace_extension(".png"), fs::path(file).replace_extension(".atlas"), file};
}

// Copies the files of one line of a book from their folder in the cache. False if they aren't there.
bool fetch(const fs::path& kept, const fs::path& file) {
    if (!fs::exists(kept)) return false;
    fs::create_directories(file.parent_path());
    fs::copy(kept, file.parent_path(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    return true;
}

// Copies a painted file into the cache. Several painters may share the cache, so a folder appears whole or not at all,
// and the first to finish wins.
void keep(const fs::path& file, const fs::path& kept) {
    const fs::path unfinished = kept.string() + "." + std::to_string(std::random_device()());
    std::error_code ignored;  // a cache that can't be written only costs time
    bool whole = fs::create_directories(unfinished, ignored);
    for (const fs::path& one : filesOf(file))
        if (whole && fs::exists(one)) whole = fs::copy_file(one, unfinished / one.filename(), ignored);
    if (whole) fs::rename(unfinished, kept, ignored);
    fs::remove_all(unfinished, ignored);
}

using Record = std::map<std::string, std::string>;  // the digest of each painted picture

Record readRecord(const fs::path& file) {
    Record record;
    std::ifstream in(file);
    for (std::string digest, path; in >> digest && in.get() && std::getline(in, path);) record[path] = digest;
    return record;
}

void writeRecord(const fs::path& file, const Record& record) {
    fs::create_directories(file.parent_path());
    std::ofstream out(file);
    for (const auto& [path, digest] : record) out << digest << ' ' << path << '\n';
}

std::vector<fs::path> allBooks(const fs::path& art) {
    std::vector<fs::path> books;
    for (const auto& file : fs::recursive_directory_iterator(art))
        if (file.path().extension() == ".art") books.push_back(file.path());
    std::ranges::sort(books);
    return books;
}

using Editions = std::map<fs::path, engine::Catalogue>;

Editions editionsIn(const fs::path& folder) {
    Editions editions;
    if (!fs::exists(folder)) return editions;
    for (const auto& file : fs::directory_iterator(folder))
        if (file.path().extension() == ".po") editions.emplace(file.path().stem(), readFile(file.path()));
    return editions;
}

// Lists the pictures of a book. If an edition translates the caption of a picture, the picture is painted once more,
// below edition/<name of the edition>/.
std::vector<Order> ordersOf(const fs::path& book, const fs::path& folder, const Editions& editions,
                            std::vector<BookError>& errors) {
    const std::string text = readFile(book);
    std::vector<Order> orders = readBook(text, book, folder, errors);
    const std::size_t korean = orders.size();
    for (const auto& [edition, translated] : editions) {
        std::string own;
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line);)
            own += translated.inJson(line, folder.generic_string()) + '\n';
        std::vector<BookError> saidBefore;
        std::vector<Order> again = readBook(own, book, folder, saidBefore);
        if (again.size() != korean)
            throw PaintError(book.string() + " can't be read as " + edition.string() + " has it");
        for (std::size_t i = 0; i < korean; ++i) {
            if (again[i].shared == orders[i].shared && again[i].own == orders[i].own) continue;
            again[i].path = "edition" / edition / again[i].path;
            again[i].language = translated.language();
            orders.push_back(std::move(again[i]));
        }
    }
    return orders;
}

template <class Work>
void onAllCores(std::size_t count, Work work) {
    std::atomic<std::size_t> next = 0;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back([&] {
            for (std::size_t mine; (mine = next++) < count;) work(mine);
        });
}

}  // namespace

PaintResult paint(const PaintJob& job) {
    PaintResult result;
    std::vector<Order> orders;
    const Editions editions = editionsIn(job.shipped / "lang");
    for (const fs::path& book : job.books.empty() ? allBooks(job.art) : job.books) {
        const fs::path folder = fs::relative(book, job.art).replace_extension();
        if (folder.empty() || *folder.begin() == "..")
            throw PaintError(book.string() + " is not below " + job.art.string());
        std::ranges::move(ordersOf(book, folder, editions, result.errors), std::back_inserter(orders));
    }

    Studio studio(job.art, job.moreIcons);
    const Record before = readRecord(job.out / recordName);
    enum class Outcome { Failed, Kept, Painted };
    struct Finished {
        Outcome outcome = Outcome::Failed;
        std::string digest, reason;
    };
    std::vector<Finished> finished(orders.size());
    onAllCores(orders.size(), [&](std::size_t i) {
        const Order& order = orders[i];
        Finished& mine = finished[i];
        try {
            const fs::path file = job.out / order.path;
            const bool figure = isFigure(order.path);
            const FigureDrawing parts = figure ? drawFigure(studio, order) : FigureDrawing();
            const Drawing drawing = figure ? Drawing() : studio.draw(order);
            const int density = densityOf(drawing, job.density);
            mine.digest = painterVersion + std::to_string(density) + (figure ? parts.digest : drawing.digest);
            const auto known = before.find(order.path.string());
            mine.outcome = known != before.end() && known->second == mine.digest && fs::exists(file) ? Outcome::Kept
                                                                                                     : Outcome::Painted;
            if (mine.outcome == Outcome::Kept) return;
            const fs::path kept = job.cache / (mine.digest + "-" + file.filename().string());
            if (!job.cache.empty() && fetch(kept, file)) return;
            if (figure)
                saveFigure(studio, parts, file);
            else
                savePicture(studio, drawing, density, file);
            if (!job.cache.empty()) keep(file, kept);
        } catch (const std::exception& error) {
            mine = {Outcome::Failed, "", error.what()};
        }
    });

    // If all books were read, a picture that none of them names any more is removed.
    Record after = job.books.empty() ? Record() : before;
    for (std::size_t i = 0; i < orders.size(); ++i) {
        const Order& order = orders[i];
        const Finished& one = finished[i];
        if (one.outcome == Outcome::Failed) {
            result.errors.push_back({order.book, order.line, one.reason});
            after.erase(order.path.string());
            continue;
        }
        ++(one.outcome == Outcome::Painted ? result.painted : result.kept);
        after[order.path.string()] = one.digest;
        fs::path picture = order.path;
        if (isFigure(picture)) picture.replace_extension(".png");
        if (fs::exists(job.out / picture)) result.pictures.push_back(picture);
    }
    for (const auto& [path, digest] : before)
        if (!after.contains(path))
            for (const fs::path& file : filesOf(job.out / path)) fs::remove(file);
    if (after != before) writeRecord(job.out / recordName, after);
    return result;
}

void paintSheet(const fs::path& sheet, const fs::path& folder, const std::vector<fs::path>& pictures) {
    constexpr double width = 1560, gap = 12, label = 14, widest = 380;
    struct Placed {
        Surface picture;
        std::string name;
        double x, y, scale, height, room;
    };
    std::vector<Placed> placed;
    double x = gap, y = gap, rowHeight = 0;
    for (const fs::path& path : pictures) {
        Surface picture(cairo_image_surface_create_from_png((folder / path).c_str()));
        if (cairo_surface_status(picture.get()) != CAIRO_STATUS_SUCCESS)
            throw PaintError("can't read " + (folder / path).string());
        std::string name = path.filename().string();
        const double natural = cairo_image_surface_get_width(picture.get());
        const double scale = std::min(1 / densityIn(readFile(folder / path)), widest / natural);
        const double height = cairo_image_surface_get_height(picture.get()) * scale;
        const double room = std::max(natural * scale, std::min(150., 7. * double(name.size())));
        if (x + room + gap > width) {
            x = gap;
            y += rowHeight + gap;
            rowHeight = 0;
        }
        placed.push_back({std::move(picture), std::move(name), x, y, scale, height, room});
        x += room + gap;
        rowHeight = std::max(rowHeight, height + label);
    }
    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, int(width), int(y + rowHeight + gap)));
    const Pen pen(cairo_create(surface.get()));
    cairo_set_source_rgb(pen.get(), .56, .66, .52);
    cairo_paint(pen.get());
    cairo_select_font_face(pen.get(), "Noto Sans CJK KR", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(pen.get(), 11);
    for (const Placed& one : placed) {
        cairo_save(pen.get());
        cairo_translate(pen.get(), one.x, one.y);
        cairo_scale(pen.get(), one.scale, one.scale);
        cairo_set_source_surface(pen.get(), one.picture.get(), 0, 0);
        cairo_paint(pen.get());
        cairo_restore(pen.get());
        cairo_save(pen.get());
        cairo_rectangle(pen.get(), one.x, one.y + one.height, one.room + gap / 2, label);
        cairo_clip(pen.get());
        cairo_set_source_rgb(pen.get(), .1, .12, .08);
        cairo_move_to(pen.get(), one.x, one.y + one.height + 11);
        cairo_show_text(pen.get(), one.name.c_str());
        cairo_restore(pen.get());
    }
    if (cairo_surface_write_to_png(surface.get(), sheet.c_str()) != CAIRO_STATUS_SUCCESS)
        throw PaintError("can't write " + sheet.string());
}

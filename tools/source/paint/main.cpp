// paint: makes the game's pictures from the art books. See art/README.md.
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "IconSet.h"
#include "Painter.h"

namespace {

constexpr const char* usage =
    "paint [--art art] [--res res] [--out build/pictures/res] [--icons icons.json] [--sheet sheet.png] [BOOK...]\n"
    "  paints what changed in the books (all below --art when none is named)\n"
    "  --icons   copies icons that books name and art/icons lacks from an Iconify set\n"
    "  --sheet   shows all pictures of the named books on one sheet\n"
    "  PAINT_CACHE in the environment names a folder that keeps pictures for other checkouts\n";

}  // namespace

int main(int count, char** words) try {
    PaintJob job{.art = "art", .shipped = "res", .out = "build/pictures/res", .books = {}, .moreIcons = {}};
    std::filesystem::path sheet, icons;
    for (int i = 1; i < count; ++i) {
        const std::pair<const char*, std::filesystem::path*> options[] = {{"--art", &job.art},
                                                                          {"--res", &job.shipped},
                                                                          {"--out", &job.out},
                                                                          {"--icons", &icons},
                                                                          {"--sheet", &sheet}};
        std::filesystem::path* wanted = nullptr;
        for (const auto& [name, value] : options)
            if (!std::strcmp(words[i], name)) wanted = value;
        if ((wanted && i + 1 == count) || (!wanted && words[i][0] == '-')) {
            std::fputs(usage, stderr);
            return 2;
        }
        if (wanted)
            *wanted = words[++i];
        else
            job.books.emplace_back(words[i]);
    }
    job.density = 2;
    if (const char* cache = std::getenv("PAINT_CACHE")) job.cache = cache;
    if (!icons.empty()) job.moreIcons = iconsFrom(icons);

    const PaintResult result = paint(job);
    for (const BookError& error : result.errors)
        std::fprintf(stderr, "%s:%d: %s\n", error.book.c_str(), error.line, error.reason.c_str());
    if (!sheet.empty()) paintSheet(sheet, job.out, result.pictures);
    std::printf("%d painted, %d unchanged, %zu faulty\n", result.painted, result.kept, result.errors.size());
    return result.errors.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "paint: %s\n", error.what());
    return 1;
}

#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/Log.h"
#include "engine/files/Files.h"

namespace engine {
namespace {

struct FontFile {
    std::string name;
    std::string_view style;  // the end of the family name, for a font in a collection
    // Size and height that make characters borrowed from this font look as tall as their neighbours, and centred on the
    // same line.
    double scale = 1, lift = 0;
    double thicken = 0;               // makes the strokes thicker, by this share of the size
    double airy = 1;                  // in small sizes, fuller characters than this get thinner horizontal strokes
    char32_t last = U'\U0010FFFF';    // characters beyond this one are left to the next font
    char32_t first = 0;               // so are characters before this one
    const FontFile* model = nullptr;  // each character takes the width that it has in that font, and is centred in it

    friend bool operator==(const FontFile&, const FontFile&) = default;
};

// Captions have rounded fonts: Jua, and Maruberi for Japanese. Characters that these lack come from the bold Noto,
// which has the same weight. Jua's figures and Latin letters are lighter than its Hangul, so they are thickened more:
// amounts must be readable at a glance.
const FontFile juaLatin{"BMJUA_ttf.ttf", "", 1, 0, 0.045, 1, U'~'};
const FontFile jua{"BMJUA_ttf.ttf", "", 1, 0, 0.014};
// Jua is made for signs. The font for reading has more space between its strokes, and figures that stand out no more
// than its words. A text breaks into the same lines in both fonts.
const FontFile reading{"NanumSquareRoundB.ttf", "", 0.93, -0.02, 0.026, 1, U'힣', U'ㄱ', &jua};
const FontFile readingLatin{"BMJUA_ttf.ttf", "", 1, 0, 0.008, 1, U'~'};
const FontFile maruberi{"MTLmr3m.ttf", "", 0.88, -0.04, 0.042, 0.32};
FontFile notoBold(std::string_view forms) { return {"NotoSansCJK-Bold.ttc", forms, 0.92, -0.055, 0, 0.42}; }
// Jua's comma has hardly any tail, so that it looks like a full stop in small numbers.
FontFile comma(std::string_view forms) { return {"NotoSansCJK-Bold.ttc", forms, 0.95, 0, 0.01, 1, U',', U','}; }
// No font has a "≥" that is as heavy as the number after it, so this one is thickened.
const FontFile atLeast{"NotoSansCJK-Bold.ttc", "JP", 0.92, -0.055, 0.045, 1, U'\u2265', U'\u2265'};
FontFile noto(std::string_view forms) { return {"NotoSansCJK-Regular.ttc", forms, 1, -0.085}; }
const FontFile lastResort{"DejaVuSans.ttf", "", 0.9, -0.085};
// The emoji have finer lines than our letters, so they are thickened.
const FontFile emoji{"Symbola_hint.ttf", "", 0.98, -0.05, 0.02};

constexpr const char* systemFolders[] = {"/usr/share/fonts", "/usr/local/share/fonts", "/system/fonts",
                                         "/Library/Fonts", "C:/Windows/Fonts"};

std::string systemFont(const std::string& name) {
    namespace fs = std::filesystem;
    std::error_code error;
    for (const char* folder : systemFolders)
        for (fs::recursive_directory_iterator it(folder, fs::directory_options::skip_permission_denied, error), end;
             !error && it != end; it.increment(error))
            if (it->path().filename() == name) return it->path().string();
    return "";
}

// The share of its square that a character fills.
double inkOf(const FT_Outline& outline, double size) {
    double twice = 0;
    for (int i = 0, first = 0, contour = 0; i < outline.n_points; ++i) {
        const bool last = i == outline.contours[contour];
        const FT_Vector from = outline.points[i], to = outline.points[last ? first : i + 1];
        twice += double(from.x) * double(to.y) - double(to.x) * double(from.y);
        if (last) first = i + 1, ++contour;
    }
    return std::abs(twice) / 2 / (size * size);
}

bool blank(char32_t c) {
    return c == ' ' || c == 0xA0 || (c >= 0x2000 && c <= 0x200F) || c == 0x202F || c == 0x3000 || c == 0x3164;
}

}  // namespace

bool isModifier(char32_t c) {
    const bool isSkin = c >= 0x1F3FB && c <= 0x1F3FF, isKeycap = c == 0x20E3, isJoiner = c == 0x200D;
    const bool isVariation = (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0xE0100 && c <= 0xE01EF);  // of Han characters, too
    const bool isTag = c >= 0xE0020 && c <= 0xE007F;
    return isSkin || isKeycap || isJoiner || isVariation || isTag;
}

struct Fonts::Impl {
    struct Face {
        FontFile file;
        FT_Face face = nullptr;                        // null if the font can't be found or opened
        std::unordered_map<FT_UInt, double> shifts{};  // to the right, by glyph, if the font has a model
    };
    struct Member {
        std::vector<FontFile> files;  // in the order in which they are searched for a character
        std::unordered_map<char32_t, Metrics> known;
        Metrics ascii[128];
        bool asciiKnown[128] = {};
    };

    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<Face> faces;
    std::vector<std::unique_ptr<Member>> families;
    std::map<std::pair<std::string, bool>, Family> familyByName;

    Impl() {
        if (FT_Init_FreeType(&library) != 0 || FT_Stroker_New(library, &stroker) != 0) log("FreeType does not start");
    }
    ~Impl() {
        for (const Face& face : faces) FT_Done_Face(face.face);
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);
    }

    // Opens a font when the first character needs it, as large fonts take some time to open.
    std::size_t open(const FontFile& file) {
        const auto known = std::ranges::find(faces, file, &Face::file);
        if (known != faces.end()) return std::size_t(known - faces.begin());
        faces.push_back({file, load(file)});
        return faces.size() - 1;
    }

    // A font that is used in several ways is opened once. Shipped files win over those of the system: players need not
    // have any installed.
    FT_Face load(const FontFile& file) {
        for (const auto& [known, face, shifts] : faces)
            if (known.name == file.name && known.style == file.style && FT_Reference_Face(face) == 0) return face;
        std::string path = files.fullPath("fonts/" + file.name);
        if (path.empty()) path = systemFont(file.name);
        FT_Face face = nullptr;
        if (path.empty() || FT_New_Face(library, path.c_str(), 0, &face) != 0) return nullptr;
        const auto fits = [&] { return std::string_view(face->family_name).ends_with(file.style); };
        for (FT_Long i = 1, count = face->num_faces; !fits() && i < count; ++i) {
            FT_Face next = nullptr;
            if (FT_New_Face(library, path.c_str(), i, &next) != 0) break;
            FT_Done_Face(std::exchange(face, next));
        }
        return face;
    }

    // Finds a character in one font; nothing if the font lacks it. Some fonts claim characters for which they hold only
    // an empty drawing.
    Metrics look(const FontFile& file, char32_t character, bool unknown = false) {
        if (character < file.first || character > file.last) return {};
        const std::size_t number = open(file);
        FT_Face face = faces[number].face;
        const FT_UInt index = face && !unknown ? FT_Get_Char_Index(face, character) : 0;
        if (!face || (index == 0 && !unknown) || FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return {};
        const FT_Glyph_Metrics& metrics = face->glyph->metrics;
        if (metrics.width == 0 && !blank(character)) return {};
        const Glyph glyph = std::uint32_t(number + 1) << 24 | index;
        const double unit = file.scale / face->units_per_EM;
        if (!file.model) return {glyph, float(double(metrics.horiAdvance) * unit)};
        const float room = look(*file.model, character).advance;
        if (room == 0) return {};
        faces[number].shifts[index] = (room - double(metrics.width + 2 * metrics.horiBearingX) * unit) / 2;
        return {glyph, room};
    }

    Metrics look(const Member& member, char32_t character) {
        if (character < 32 || character == 0x200B || character == 0xFEFF || isModifier(character)) return {};
        if (character >= U'\U0001F1E6' && character <= U'\U0001F1FF')  // two make a flag, shown as its letters: KR
            return look(member, character - U'\U0001F1E6' + U'A');
        for (const FontFile& file : member.files)
            if (const Metrics metrics = look(file, character); metrics.glyph != 0) return metrics;
        for (const FontFile& file : member.files)  // the box that stands for "unknown"
            if (const Metrics metrics = look(file, character, true); metrics.glyph != 0) return metrics;
        log("No font holds the character {}", std::uint32_t(character));
        return {};
    }
};

Fonts::Fonts() = default;
Fonts::~Fonts() = default;

void Fonts::setLanguage(std::string code) {
    language = std::move(code);
    if (impl) impl->familyByName.clear();
}

Fonts::Family Fonts::family(const std::string& name, bool isRead) {
    if (!impl) impl = std::make_unique<Impl>();
    const auto known = impl->familyByName.find({name, isRead});
    if (known != impl->familyByName.end()) return known->second;

    std::vector<FontFile> wanted;
    if (!name.empty() && files.exists("fonts/" + name)) wanted.push_back({name, ""});
    const char* forms = language == "ja" ? "JP" : language == "zh_CN" ? "SC" : "KR";
    if (!name.starts_with("NotoSans")) {
        wanted.insert(wanted.end(), {comma(forms), atLeast, isRead ? readingLatin : juaLatin});
        if (isRead && hasReadingFont()) wanted.push_back(reading);
        if (language.empty()) wanted.push_back(jua);  // its dots and quotes are not those of Japanese and Chinese
        if (language == "ja") wanted.push_back(maruberi);
        wanted.push_back(notoBold(forms));
    }
    wanted.insert(wanted.end(), {noto(forms), lastResort, emoji});

    auto& families = impl->families;
    auto same = std::ranges::find_if(families, [&](const auto& family) { return family->files == wanted; });
    if (same == families.end()) {
        same = families.insert(families.end(), std::make_unique<Impl::Member>());
        (*same)->files = wanted;
    }
    return impl->familyByName[{name, isRead}] = Family(same - families.begin());
}

Fonts::Metrics Fonts::find(Family family, char32_t character) {
    Impl::Member& member = *impl->families.at(family);
    if (character < 128) {
        if (!std::exchange(member.asciiKnown[character], true)) member.ascii[character] = impl->look(member, character);
        return member.ascii[character];
    }
    const auto [entry, isNew] = member.known.try_emplace(character);
    if (isNew) entry->second = impl->look(member, character);
    return entry->second;
}

Fonts::Image Fonts::draw(Glyph glyph, double pixelSize, double outline) {
    Image image;
    if (glyph == 0) return image;
    const auto& [file, face, shifts] = impl->faces.at((glyph >> 24) - 1);
    const auto shift = shifts.find(glyph & 0xFFFFFF);
    FT_Set_Char_Size(face, 0, FT_F26Dot6(std::lround(pixelSize * file.scale * 64)), 72, 72);
    if (FT_Load_Glyph(face, glyph & 0xFFFFFF, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return image;
    // In small sizes, many horizontal strokes above each other, as in 量, would run into one blot.
    FT_Outline& drawing = face->glyph->outline;
    const double ink = file.airy < 1 ? inkOf(drawing, pixelSize * file.scale * 64) : 0;
    const double small = std::clamp((32 - pixelSize) / 12, 0.0, 1.0);
    const double finer = small * std::clamp((ink - file.airy) * 0.34, 0.0, 0.036);
    const auto wider = FT_Pos(std::lround(pixelSize * file.thicken * 64)),
               taller = FT_Pos(std::lround(pixelSize * (file.thicken - finer) * 64));
    if (wider != 0 || taller != 0) {
        FT_Outline_EmboldenXY(&drawing, wider, taller);
        FT_Outline_Translate(&drawing, -wider / 2, -taller / 2);
    }
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(face->glyph, &shape) != 0) return image;
    if (outline > 0) {
        FT_Stroker_Set(impl->stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, impl->stroker, false, true);
    }
    FT_Vector place{shift == shifts.end() ? 0 : FT_Pos(std::lround(pixelSize * shift->second * 64)),
                    FT_Pos(std::lround(pixelSize * file.lift * 64))};
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &place, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        const FT_Bitmap& bitmap = drawn->bitmap;
        image = {int(bitmap.width), int(bitmap.rows), drawn->left, drawn->top, {}};
        image.coverage.resize(std::size_t(image.width) * image.height);
        for (int y = 0; y < image.height; ++y)
            std::copy_n(bitmap.buffer + y * bitmap.pitch, image.width, &image.coverage[std::size_t(y) * image.width]);
    }
    FT_Done_Glyph(shape);
    return image;
}

}  // namespace engine

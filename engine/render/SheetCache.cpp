#include "engine/render/SheetCache.h"

#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"

namespace engine {

namespace {

using Frames = std::unordered_map<std::string, Ptr<SpriteFrame>>;

std::map<std::string, Frames>& sheets() {
    static auto* all = new std::map<std::string, Frames>;  // never released
    return *all;
}

// Loads the picture that the sheet names. If it names none, or if that picture is missing, loads the picture
// beside the sheet that has the sheet's name.
Texture* textureOf(const std::string& sheet, const std::string& named) {
    std::string folder = sheet.substr(0, sheet.find_last_of('/') + 1);
    std::string own = sheet.substr(0, sheet.find_last_of('.')) + ".png";
    for (const std::string& name : {named.empty() ? own : folder + named, own})
        for (const char* ending : {"", ".pvr.ccz"})
            if (Texture* texture = TextureCache::load(name + ending)) return texture;
    return nullptr;
}

}  // namespace

void SheetCache::add(const std::string& file) {
    if (sheets().contains(file)) return;
    auto bytes = readFile(file);
    if (!bytes) return;
    PropertyList list = PropertyList::parse(*bytes);
    Texture* texture = textureOf(file, list["metadata"]["textureFileName"].text());
    if (!texture || list["frames"].dictionary().empty())
        return log("sheet is broken or has no picture: %s", file.c_str());

    Frames& frames = sheets()[file];
    const Rect picture(0, 0, float(texture->getWidth()), float(texture->getHeight()));
    for (const auto& [name, entry] : list["frames"].dictionary()) {
        const std::vector<float> rect = entry["frame"].numbers(), offset = entry["offset"].numbers(),
                                 size = entry["sourceSize"].numbers();
        if (rect.size() != 4) continue;
        const Rect part(rect[0], rect[1], rect[2], rect[3]);
        const bool hasSize = part.size.width >= 0 && part.size.height >= 0;  // a broken sheet may have NaN
        if (!hasSize) continue;
        // In the sheet, a turned picture is as wide as `part` is high.
        const bool turned = entry["rotated"].flag();
        const Size inSheet = turned ? Size{part.size.height, part.size.width} : part.size;
        const Point opposite = part.origin + Point{inSheet.width, inSheet.height};
        if (!picture.contains(part.origin) || !picture.contains(opposite)) continue;
        frames[name] =
            SpriteFrame::create(texture, part, offset.size() == 2 ? Point{offset[0], offset[1]} : Point(),
                                size.size() == 2 ? Size{size[0], size[1]} : part.size, turned);
    }
}

SpriteFrame* SheetCache::frame(const std::string& name) {
    for (const auto& [file, frames] : sheets())
        if (auto found = frames.find(name); found != frames.end()) return found->second;
    return nullptr;
}

void SheetCache::remove(const std::string& file) { sheets().erase(file); }

}  // namespace engine

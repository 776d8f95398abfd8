#include "Classes/Logic/scene/node/NodeDataReader.h"

#include <cstring>

#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/node/NodeReader.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"

namespace {

// Reads values from a file, one after the other, but not beyond its end: missing values are 0, and `failed`
// is true then.
class Cursor {
public:
    explicit Cursor(std::string bytes) : m_bytes(std::move(bytes)) {}

    template <class T>
    T take() {
        T value{};
        if (left() < sizeof value)
            m_failed = true;
        else
            std::memcpy(&value, m_bytes.data() + m_at, sizeof value);
        m_at += sizeof value;
        return value;
    }
    std::string text(size_t length) {
        if (left() < length) m_failed = true;
        std::string found = m_failed ? std::string() : m_bytes.substr(m_at, length);
        m_at += length;
        return found;
    }
    // Returns the lower byte of a number with 16 bits. The upper byte isn't used.
    uint8_t takeLowByte() { return uint8_t(take<uint16_t>()); }
    void skip(size_t length) { text(length); }
    size_t left() const { return m_at < m_bytes.size() ? m_bytes.size() - m_at : 0; }
    bool failed() const { return m_failed; }

private:
    std::string m_bytes;
    size_t m_at = 0;
    bool m_failed = false;
};

// Returns an empty `Cursor` if the file is missing.
Cursor open(const NodeInfo& info, const std::string& ending = "") {
    auto bytes = Tinyxml_loader::ReadDescription("xml/node/" + info.file + ending);
    if (!bytes) engine::log("node %d: missing %s", info.id, info.file.c_str());
    return Cursor(bytes.value_or(""));
}

void giveUp(NodeInfo& info) {
    engine::log("node %d: %s is damaged", info.id, info.file.c_str());
    info.statuses.clear();
    info.entries.clear();
}

void readOffsets(Cursor& file, NodeStatus& status, int count) {
    if (count < 0 || size_t(count) * sizeof(Point16) > file.left()) {
        file.skip(file.left() + 1);  // sets `failed`
        return;
    }
    for (int i = 0; i < count; ++i) status.offsets.push_back(file.take<Point16>());
}

// Reads the blend factors. If the file ends before them, changes nothing.
void readBlend(Cursor& file, NodeInfo& info) {
    if (file.left() < 2 * sizeof(int32_t)) return;
    info.blendSource = file.take<int32_t>();
    info.blendDestination = file.take<int32_t>();
}

// The pictures of figures are in two folders; the first letter of a figure's name decides in which.
const char* folderOf(const std::string& figure) {
    const char first = figure.empty() ? 'z' : figure[0];
    const bool isSecond = (first >= 'a' && first <= 'g') || first == 'E' || first == 'G';
    return isSecond ? "animation2" : "animation";
}

// Reads the frames that stay longer, and other settings. The file may end before any of these values.
void readPauses(Cursor& file, NodeInfo& info) {
    constexpr size_t shortest = sizeof(int8_t) + sizeof(int16_t);
    if (file.left() < shortest) return;
    std::vector<int16_t> numbers;  // pairs: a frame, and how long it stays
    for (int i = 0, count = file.take<int8_t>(); i < count && file.left() >= sizeof(int16_t); ++i)
        numbers.push_back(file.take<int16_t>());
    for (size_t i = 0; i + 1 < numbers.size(); i += 2) {
        const int16_t time = numbers[i + 1];  // in milliseconds; a negative number is in seconds
        info.holds.push_back({.frame = numbers[i], .seconds = time < 0 ? float(-time) : float(time) / 1000});
    }
    if (file.left() >= sizeof(int16_t)) info.turnHold = file.take<int16_t>();
    if (file.left() >= sizeof(uint8_t)) info.hideAfterPlay = file.take<uint8_t>() == 1;
}

}  // namespace

void readNodeData(NodeInfo& info) {
    constexpr int16_t typeOfStatuses = -1;
    Cursor file = open(info);
    NodeBaseInfo& base = info.base;
    base.baseWidth = file.takeLowByte();
    base.baseHeight = file.takeLowByte();
    const auto type = file.take<int16_t>();
    base.roadRows = base.roadColumns = file.takeLowByte();
    base.fullWidth = uint8_t(base.baseWidth + 2 * base.roadColumns);
    base.fullHeight = uint8_t(base.baseHeight + 2 * base.roadRows);
    base.offsetX = base.offsetY = 0;

    std::vector<NodeStatus> found;
    for (int i = 0, count = file.take<int16_t>(); i < count && !file.failed(); ++i) {
        NodeStatus s;
        const auto id = file.take<int16_t>();
        s.id = uint8_t(std::abs(id));
        s.delay = float(file.take<int16_t>()) / 1000;
        s.speed = file.take<int16_t>();
        const auto angle = file.take<int16_t>();
        file.skip(sizeof(int16_t));
        s.frameCount = file.take<int16_t>();
        s.kind = file.takeLowByte();
        if (s.kind == NodeType::Flyer) s.startAngle = s.deltaAngle = angle;
        const int pictures = std::max<int>(id, 0);  // statuses with a negative id share those of 0
        s.pattern = GetFileName(engine::formatText("animation/%d/%d_%%d.png", info.id, pictures));
        found.push_back(std::move(s));
    }
    for (NodeStatus& s : found) {
        // A composite also has a position for its picture.
        const int positions = s.kind == NodeType::Composite ? 1 : 0;
        readOffsets(file, s, s.frameCount + positions);
    }
    if (file.failed()) return giveUp(info);
    if (type != typeOfStatuses)
        info.Type = uint8_t(type);
    else if (found.size() == 1)
        info.Type = found[0].kind;
    for (NodeStatus& s : found) info.statuses[s.id] = std::move(s);
    readBlend(file, info);
    readPauses(file, info);
}

void readRoleData(NodeInfo& info) {
    constexpr int statusesOfGroup = 5;  // one for each drawn direction
    Cursor file = open(info);
    std::string folder = file.text(file.take<uint8_t>());
    info.shadowSize = file.take<int16_t>();
    for (int g = 0, groups = file.take<uint8_t>(); g < groups && !file.failed(); ++g) {
        file.skip(sizeof(uint8_t));
        for (int i = 0; i < statusesOfGroup && !file.failed(); ++i) {
            NodeStatus s;
            s.id = file.takeLowByte();
            s.delay = float(file.take<int16_t>()) * 0.001f;
            s.speed = file.take<int16_t>();
            s.frameCount = file.take<int16_t>();
            s.pattern =
                GetFileName(engine::formatText("%s/%s/%d%%d.png", folderOf(folder), folder, int(s.id)));
            readOffsets(file, s, s.frameCount);
            info.statuses[s.id] = std::move(s);
        }
    }
    if (file.failed()) return giveUp(info);
    readBlend(file, info);
    for (int direction = 0; file.left() >= sizeof(Point16); ++direction)
        info.attackPoints[direction] = file.take<Point16>();
}

void readPreformData(NodeInfo& info) {
    Cursor file = open(info, ".data");
    AtlasEntry atlas{.file = file.text(file.take<uint8_t>()), .pieces = {}};
    for (int i = 0, count = file.take<uint8_t>(); i < count && !file.failed(); ++i) {
        auto place = file.take<Point16>(), size = file.take<Point16>();
        atlas.pieces.emplace_back(place.x, place.y, size.x, size.y);
    }
    info.entries[AtlasEntry::Status] = std::move(atlas);
    for (int g = 0, groups = file.take<uint8_t>(); g < groups && !file.failed(); ++g) {
        int status = file.take<int8_t>();
        PreformEntry list;
        for (int i = 0, count = file.take<uint8_t>(); i < count && !file.failed(); ++i)
            list.pieces.push_back(file.take<PreformEntry::Piece>());
        info.entries[status] = std::move(list);
    }
    if (file.failed()) giveUp(info);
}

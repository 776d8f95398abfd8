#include "Classes/Logic/Territory/GraphRegion.h"

#include <algorithm>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

// --- The file

Stronghold Stronghold::read(int number) {
    const auto file = Tinyxml_loader::LoadTiXmlCodument(
        formatText("%sStronghold_%d.xml", D_UI::Instance()->GetLayoutFolder(), number));
    if (!file) return {};
    const Row root(file);
    const Row size = root.child("Map");
    Stronghold map{.number = number,
                   .width = size.u8("width"),
                   .height = size.u8("height"),
                   .tileFile = size.text("FileName"),
                   .forts = {},
                   .lines = {}};
    for (Row row : root.child("Block"))
        map.forts.push_back({.id = row.u8("ID"),
                             .type = row.i32("Type"),
                             .show = row.i32("Show"),
                             .at = {float(row.i32("X")), float(row.i32("Y"))}});
    for (Row row : root.child("Line")) {
        T_Ty_FortLineData line{.from = row.u8("Id0"), .to = row.u8("Id1"), .points = {}};
        for (Row point : row) line.points.push_back({float(point.i32("XX")), float(point.i32("YY"))});
        // Leaves out roads to forts that don't exist.
        if (map.fort(line.from) && map.fort(line.to)) map.lines.push_back(std::move(line));
    }
    return map;
}

const T_Ty_FortData* Stronghold::fort(int id) const {
    const auto found = std::ranges::find(forts, id, &T_Ty_FortData::id);
    return found == forts.end() ? nullptr : &*found;
}

const T_Ty_FortLineData* Stronghold::line(int a, int b) const {
    const auto found = std::ranges::find_if(lines, [=](const auto& line) { return line.joins(a, b); });
    return found == lines.end() ? nullptr : &*found;
}

// --- The path

namespace ccwalk {

void GraphRegion::InitRegionInfo(const Stronghold& map) {
    ClearRegionInfo();
    for (const T_Ty_FortData& fort : map.forts) {
        m_index[fort.id] = m_forts.size();
        m_forts.push_back(fort.id);
    }
    for (const T_Ty_FortLineData& line : map.lines)
        m_lines.push_back({m_index[line.from], m_index[line.to], true});
}

void GraphRegion::setFort(int fort, bool open) {
    const auto index = m_index.find(fort);
    if (index == m_index.end()) return;
    for (Line& line : m_lines)
        if (line.a == index->second || line.b == index->second) line.open = open;
}

void GraphRegion::setLine(int a, int b, bool open) {
    const auto one = m_index.find(a), other = m_index.find(b);
    if (one == m_index.end() || other == m_index.end()) return;
    for (Line& line : m_lines)
        if (line.joins(one->second, other->second)) line.open = open;
}

std::vector<size_t> GraphRegion::neighbours(size_t node) const {
    std::vector<size_t> found;
    for (const Line& line : m_lines) {
        if (!line.open) continue;
        if (line.a == node) found.push_back(line.b);
        if (line.b == node) found.push_back(line.a);
    }
    std::ranges::sort(found);
    return found;
}

// Computes each fort's distance from the target. The path then always goes to the first neighbour that is
// nearer.
void GraphRegion::StartSearch(int from, int to) {
    m_path.clear();
    const auto start = m_index.find(from), target = m_index.find(to);
    if (start == m_index.end() || target == m_index.end()) return;
    constexpr int unknown = -1;
    std::vector<int> distance(m_forts.size(), unknown);
    std::vector<size_t> reached{target->second};
    distance[target->second] = 0;
    for (size_t i = 0; i < reached.size(); ++i)
        for (size_t next : neighbours(reached[i]))
            if (distance[next] == unknown) {
                distance[next] = distance[reached[i]] + 1;
                reached.push_back(next);
            }
    size_t at = start->second;
    if (distance[at] == unknown) return;
    m_path.push_back(m_forts[at]);
    while (distance[at]) {
        for (size_t next : neighbours(at))
            if (distance[next] == distance[at] - 1) {
                at = next;
                break;
            }
        m_path.push_back(m_forts[at]);
    }
}

}  // namespace ccwalk

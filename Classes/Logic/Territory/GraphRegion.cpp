#include "Classes/Logic/Territory/GraphRegion.h"

#include <algorithm>
#include <map>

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

std::string Stronghold::tilePicture(int row, int column) const { return formatText(tileFile, row, column); }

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
    for (const T_Ty_FortData& fort : map.forts) m_forts.push_back(fort.id);
    for (const T_Ty_FortLineData& road : map.lines) m_lines.push_back({.road = road, .isOpen = true});
}

void GraphRegion::setFort(int fort, bool open) {
    for (Line& line : m_lines)
        if (line.road.from == fort || line.road.to == fort) line.isOpen = open;
}

void GraphRegion::setLine(int a, int b, bool open) {
    for (Line& line : m_lines)
        if (line.road.joins(a, b)) line.isOpen = open;
}

std::vector<uint8_t> GraphRegion::neighbours(int fort) const {
    std::vector<uint8_t> found;
    for (uint8_t other : m_forts) {
        const auto leadsThere = [=](const Line& line) { return line.isOpen && line.road.joins(fort, other); };
        if (std::ranges::any_of(m_lines, leadsThere)) found.push_back(other);
    }
    return found;
}

// Computes each fort's distance from the target. The path then always goes to the first neighbour that is
// nearer.
void GraphRegion::StartSearch(int from, int to) {
    m_path.clear();
    if (!std::ranges::count(m_forts, from) || !std::ranges::count(m_forts, to)) return;
    std::map<int, int> distance{{to, 0}};  // by fort: the number of roads from there to `to`
    std::vector<int> reached{to};
    for (size_t i = 0; i < reached.size(); ++i) {
        const int fort = reached[i];
        for (int next : neighbours(fort))
            if (distance.emplace(next, distance[fort] + 1).second) reached.push_back(next);
    }
    if (!distance.contains(from)) return;
    m_path.push_back(uint8_t(from));
    for (int left = distance[from] - 1; left >= 0; --left) {
        const std::vector<uint8_t> beside = neighbours(m_path.back());
        m_path.push_back(*std::ranges::find_if(beside, [&](int next) { return distance.at(next) == left; }));
    }
}

}  // namespace ccwalk

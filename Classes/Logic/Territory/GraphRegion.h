// A map of the guilds' war, with its forts and roads from a file; and the search for the shortest path over
// open roads.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

struct T_Ty_FortData {
    enum Type { Camp = 1 };  // a guild can start there
    enum Look { CampLook = 1, SmallFort = 2, LargeFort = 3, Castle = 4 };
    uint8_t id = 0;
    int32_t type = 0;  // a `Type`; others are plain forts
    int32_t show = 0;  // how the fort looks: a `Look`
    engine::Point at;  // position in units of layouts, as for the points of roads
};
struct T_Ty_FortLineData {
    uint8_t from = 0, to = 0;
    std::vector<engine::Point> points;  // points of the road between `from` and `to`

    bool joins(int a, int b) const { return (from == a && to == b) || (from == b && to == a); }
};

// One map. The servers decide which one is used.
struct Stronghold {
    int number = 0;             // 0: no map was read
    int width = 0, height = 0;  // in tiles
    std::string tileFile;       // a format that needs the tile's row and column; see `tilePicture`
    std::vector<T_Ty_FortData> forts;
    std::vector<T_Ty_FortLineData> lines;

    static Stronghold read(int number);
    // File of a tile's picture; rows are counted from below.
    std::string tilePicture(int row, int column) const;
    const T_Ty_FortData* fort(int id) const;            // null for an unknown fort
    const T_Ty_FortLineData* line(int a, int b) const;  // null if no road joins these forts
};

namespace ccwalk {

// Finds paths. Forts are given by their ids.
class GraphRegion {
public:
    void InitRegionInfo(const Stronghold& map);  // opens all roads
    void ClearRegionInfo() { *this = {}; }

    // Close and open all roads of a fort.
    void BlockFort(int fort) { setFort(fort, false); }
    void DredgeFort(int fort) { setFort(fort, true); }
    // Close and open the road between two forts.
    void BlockLine(int a, int b) { setLine(a, b, false); }
    void DredgeLine(int a, int b) { setLine(a, b, true); }

    // Finds the shortest path, which `GetPathList` returns with both ends; empty if there is none. If several
    // are equally short, it takes the one over the forts that come first in the file.
    void StartSearch(int from, int to);
    const std::vector<uint8_t>& GetPathList() const { return m_path; }

private:
    struct Line {
        T_Ty_FortLineData road;
        bool isOpen;
    };
    void setFort(int fort, bool open);
    void setLine(int a, int b, bool open);
    // The forts that open roads join with `fort`, in the file's order.
    std::vector<uint8_t> neighbours(int fort) const;

    std::vector<uint8_t> m_forts;  // ids of the forts, in the file's order
    std::vector<Line> m_lines;
    std::vector<uint8_t> m_path;
};

}  // namespace ccwalk

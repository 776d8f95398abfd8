// The sand table: a map that the player uncovers piece by piece, in blocks around its middle. Buildings,
// monsters and marks stand on the blocks. What comes appears one after the other. The uncharted lands are
// another one.
#pragma once

#include <vector>

#include "Classes/Logic/scene/IScene.h"

class PuzzleScene : public IScene {
public:
    using Done = engine::Callback<void()>;

    void SetMap(engine::Ptr<NormalMap> map) override;
    void ResetAll() override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // --- Blocks, by their number
    engine::Point GetCellPosition(int block) const;
    // -1 beside the map.
    int GetCellIdByMapPosition(int x, int y, int area) const;

    // --- The ground: each block is put together from pieces, up to three, packed into one number.
    struct Puzzle {
        int block = 0;
        int32_t pieces = 0;
        bool disabled = false;
    };
    void AddPuzzle(const Puzzle& puzzle);
    void AddPuzzle_Batch(const std::vector<Puzzle>& puzzles, const Done& done);
    void RemovePuzzle(int block);
    void SetPuzzleStatus(int block, bool disabled);
    // A block's ground for a screen, with what stands on it.
    engine::Node* GetPuzzle(int32_t pieces, int node, int status, int level) const;

    // --- What stands on the blocks
    struct Field {
        int block = 0, node = 0;
        int status = 0;
        int layer = LayerByPosition;
        NodeData* record = nullptr;
        int level = 1;
        int appearsAs = -1;  // a status in place of the other, with which it appears
    };
    INode* AddBuilding(const Field& field, bool animate);
    // With a figure that is there already.
    void AddBuilding(const Field& field, bool animate, INode* node);
    void AddBuilding_Batch(const std::vector<Field>& fields, const Done& done);
    void SetBuildingStatus(int block, int status);
    void SetBuildingStatus(const NodeData* record, int status);
    void SetBuildingLevel(int block, int level);
    void SetBuildingLevel(const NodeData* record, int level);
    void RemoveBuilding(int block);
    void RemoveBuilding(const NodeData* record);
    void PlayUpdateAction(int block);

    // --- The way that somebody is about to go, in straight lines from block to block
    void SetDrawPathStartCellId(int block);
    void DrawPath(int block);
    // He has come to a cell: what lies behind him goes.
    void ClearPath(int column, int row);
    void ClearAllPath();

protected:
    void OnFrame(float dt) override;

private:
    struct Region {
        engine::Rect cut;
        engine::Point offset;
    };
    struct Standing {
        int block;
        engine::Weak<INode> node;
        int level;
    };
    struct Appearing {
        engine::Weak<engine::Node> node;
        float wait;
        int effect;
        Done done;
    };
    static constexpr int PathEnds = -1;
    struct PathMark {
        int cell;  // PathEnds between two lines
        engine::Weak<INode> node;
    };
    std::vector<int> piecesOf(int32_t packed) const;
    engine::Sprite* pieceSprite(int piece) const;
    std::vector<Standing> standing(int block) const;
    void changeStatus(INode* node, int status);
    void changeLevel(const Standing& old, int level);
    void remove(INode* node);
    void appear(engine::Node* node, int effect);
    Appearing* appearing(const engine::Node* node);
    void stopAppearing(const engine::Node* node);
    void afterLast(const Done& done);
    int effectOf(int status) const { return status != 0 ? m_statusEffect : m_fieldEffect; }
    int cellKey(engine::Point cell) const;

    engine::Size m_blockSize;
    engine::Point m_centre;
    std::map<int, Region> m_regions;
    std::string m_texture;
    float m_pieceScale = 1;
    engine::Color3 m_disabled;
    engine::Ptr<engine::Node> m_pieces;
    std::vector<Standing> m_standing;

    bool m_appears = false;
    float m_step = 0, m_clock = 0;  // seconds from one to the next, and until what is added now appears
    int m_pieceEffect = 0, m_lastPieceEffect = 0, m_fieldEffect = 0, m_statusEffect = 0;
    std::vector<Appearing> m_appearing;

    int m_pathStart = 0;
    std::vector<PathMark> m_path;
};

// The uncharted lands: all of them in view.
class MazeScene : public PuzzleScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
};

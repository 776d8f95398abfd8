// The map of the sand table, which the player uncovers block by block around its middle. Buildings, monsters
// and marks are on the blocks. New things appear one after the other. The map of the uncharted lands works
// the same way.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Classes/Logic/scene/IScene.h"

class Row;

class PuzzleScene : public IScene {
public:
    using Done = engine::Callback<void()>;

    void SetMap(engine::Ptr<NormalMap> map) override;
    void ResetAll() override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // --- Blocks, by their number; `BlockSpiral` numbers them
    engine::Point GetCellPosition(int block) const;  // the block's middle on the map
    // Returns the block at a tapped point of the map. Returns -1 for a tap outside the map, whose `area` is
    // -1.
    int GetCellIdByMapPosition(int x, int y, int area) const;

    // --- The ground. Each block consists of up to three pieces, packed into one number
    struct Puzzle {
        int block = 0;
        int32_t pieces = 0;     // up to three piece numbers of three digits each; the last is the top piece
        bool disabled = false;  // whether the pieces are drawn in the colour of disabled ones
    };
    void AddPuzzle(const Puzzle& puzzle);
    // `done` is called when the last of `puzzles` has appeared.
    void AddPuzzle_Batch(const std::vector<Puzzle>& puzzles, const Done& done);
    void RemovePuzzle(int block);
    void SetPuzzleStatus(int block, bool disabled);
    // For screens: returns the ground of a block, with a node on it.
    engine::Node* GetPuzzle(int32_t pieces, int node, int status, int level) const;

    // --- Nodes on the blocks
    struct Field {
        int block = 0, node = 0;  // `node`: id of the node that is shown
        int status = 0;
        int layer = LayerByPosition;
        NodeData* record = nullptr;
        int level = 1;
        int appearsAs = -1;  // if not -1, played instead of `status` when it appears
    };
    // Values of `animate`. `Animated`: the node appears with an effect, when everything added before it has
    // appeared. `AtOnce`: it appears at once, without an effect.
    static constexpr bool Animated = true, AtOnce = false;
    INode* AddBuilding(const Field& field, bool animate);
    // Adds an existing figure.
    void AddBuilding(const Field& field, bool animate, INode* node);
    void AddBuilding_Batch(const std::vector<Field>& fields, const Done& done);
    void SetBuildingStatus(int block, int status);
    void SetBuildingStatus(const NodeData* record, int status);
    void SetBuildingLevel(int block, int level);
    void SetBuildingLevel(const NodeData* record, int level);
    void RemoveBuilding(int block);
    void RemoveBuilding(const NodeData* record);
    void PlayUpdateAction(int block);  // on the sand table: shows the celebration of a finished building

    // --- The path that the hero will take, in straight lines from block to block
    void SetDrawPathStartCellId(int block);
    void DrawPath(int block);  // draws the next line, which begins where the last one ended
    // Call this when the hero reaches a cell: removes the marks behind him.
    void ClearPath(int column, int row);
    void ClearAllPath();

protected:
    void OnFrame(float dt) override;

private:
    // A piece of the ground: its part of the picture, and its offset from the block's middle.
    struct Region {
        engine::Rect cut;
        engine::Point offset;
    };
    // A node that is shown on a block.
    struct Standing {
        int block;
        engine::Weak<INode> node;
        int level;
    };
    // A node or piece that will appear.
    struct Appearing {
        engine::Weak<engine::Node> node;
        float wait;  // seconds until it appears
        int effect;  // the effect with which it appears
        Done done;   // called when it appears; empty except for the last node of a batch
    };
    static constexpr int PathEnds = -1;
    struct PathMark {
        int cell;  // the cell on which the mark is; `PathEnds`: no mark, but an end of a line
        engine::Weak<INode> node;
    };
    void readBlocks(const Row& blocks);
    void readPieces(const Row& pieces);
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

    engine::Size m_blockSize;         // size of a block in map units
    engine::Point m_centre;           // the middle of block 0 on the map
    std::map<int, Region> m_regions;  // the part of the picture for each piece, by the piece's number
    std::string m_texture;            // the picture that contains all pieces
    float m_pieceScale = 1;
    engine::Color3 m_disabled;           // tint of disabled pieces
    engine::Ptr<engine::Node> m_pieces;  // contains the pieces on the map; null if the picture is missing
    std::vector<Standing> m_standing;

    bool m_appears = false;  // whether new things appear one after the other
    // `m_step`: seconds between two things that appear; the pieces of a block appear together. `m_clock`:
    // seconds until the next thing that is added appears.
    float m_step = 0, m_clock = 0;
    // Effects with which new things appear: `m_pieceEffect` for the pieces of a block, `m_lastPieceEffect`
    // for the last one of them, `m_fieldEffect` for nodes with status 0, `m_statusEffect` for nodes with
    // another status.
    int m_pieceEffect = 0, m_lastPieceEffect = 0, m_fieldEffect = 0, m_statusEffect = 0;
    std::vector<Appearing> m_appearing;

    int m_pathStart = 0;  // block at which the next line begins
    std::vector<PathMark> m_path;
};

// The map of the uncharted lands, shown as small as possible while it still fills the window.
class MazeScene : public PuzzleScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
};

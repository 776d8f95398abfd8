// Plays action lists: what flies, flashes and bursts when somebody strikes, casts, is hurt or dies. A list is
// a few tracks side by side, each a row of steps: show a node until it has arrived or played to its end,
// wait, shake the map. One step is the moment when the result is to be seen.
#pragma once

#include <map>

#include "Classes/Logic/scene/act/ActionData.h"

class DataFile;
class NormalMap;

class ActionListController : public engine::Ref {
public:
    static ActionListController* GetInstance();
    // The lists themselves; which of them a figure plays when it strikes, is hurt, dies or collects; and a
    // skill when it is cast.
    ActionListController(const DataFile* lists, const DataFile* nodes, const DataFile* skills);

    void InitCurMapInfo(int cellWidth, int cellHeight);
    void SetMoveSpeed(float factor) { m_speed = factor; }
    // Gets every record back once, at its result's moment. Without a list for it, or on a weak device, that
    // is at once.
    void SetPlayEndEvent(const engine::Callback<void(const ActionDataPtr&)>& event) { m_playEnd = event; }

    // Somebody may soon play these: their pictures are read meanwhile.
    void preload(int list) const;
    void preload(const INode* node, int skill);  // all of his own

    // By the node's kind; list: one of these instead.
    void PlayNodeAction(INode* node, const ActionDataPtr& data, int list = 0);
    // Without a record nobody hears of its result.
    void PlaySkillAction(INode* node, int skill, const ActionDataPtr& data = nullptr);
    // Somewhere on the map. The call comes at the result's moment; on a weak device nothing happens.
    void PlayFreeAction(int list, engine::Point at, int order, const engine::Callback<void()>& result = {});
    // What happens to a node. The level chooses the effect's status.
    void PlayDeadAction(INode* node) { playOwn(node, Dead, 0); }
    void PlayHurtAction(INode* node, int percent) { playOwn(node, Hurt, percent); }
    void PlayCollectAction(INode* node, int value) { playOwn(node, Collect, value); }

    void OnFrame(float dt);
    // Whatever is on its way never arrives.
    void Clear();
    int running() const { return int(m_tracks.size()); }

private:
    using Steps = std::vector<int>;
    enum Occasion { Act, Hurt, Dead, Collect };
    using Lists = std::array<int, 4>;  // by occasion

    struct Track {
        const Steps* steps = nullptr;
        size_t at = 0;
        engine::Weak<INode> owner;
        ActionData data;       // the track's own
        ActionDataPtr result;  // delivered by the first track that comes to it
        engine::Callback<void()> call;
        Occasion occasion = Act;
        int order = 0;

        float wait = 0;
        engine::Weak<INode> shown;
        int count = 0;           // of nodes shown so far
        engine::Point from, to;  // the way of the first one, which the next ones take again
    };
    using TrackRef = std::shared_ptr<Track>;

    const Lists* listsOf(int node, int variant);
    const std::vector<Steps>* tracksOf(int list) const;
    void playOwn(INode* node, Occasion occasion, int level);
    void start(Track track);
    // Goes through the steps until one takes its time.
    void run(const TrackRef& track);
    bool show(const TrackRef& track, int node);
    void launch(const TrackRef& track, NormalMap& map, INode* node, int layer);
    void place(const TrackRef& track, NormalMap& map, INode* node, int layer);
    void findWay(Track& track);
    NodeEvent endOf(const TrackRef& track);
    bool OnActionEnd(const TrackRef& track, INode* node);
    void next(const TrackRef& track);
    void deliver(const ActionDataPtr& data);

    std::map<int, std::vector<Steps>> m_lists;
    std::map<int, Lists> m_nodes;
    std::map<int, const Lists*> m_found;  // with those who borrow
    std::map<int, int> m_skills;
    engine::Callback<void(const ActionDataPtr&)> m_playEnd;
    std::vector<TrackRef> m_tracks;  // all that run
    float m_speed = 1;
    float m_halfCellWidth = 0, m_halfCellHeight = 0;
};

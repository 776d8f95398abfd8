// Plays action lists: the effects of attacks, skills, deaths and more. A list has some tracks, which play at
// the same time. Each is a row of steps: show a node until it has arrived or has played to its end, wait, or
// play an effect of the whole map. A step can mark the moment when the attack hits.
#pragma once

#include <array>
#include <map>

#include "Classes/Logic/scene/act/ActionData.h"

class DataFile;
class NormalMap;

class ActionListController : public engine::Ref {
public:
    static ActionListController* GetInstance();
    // `lists` has the action lists; `nodes` tells which of them a figure plays when it attacks, is hurt, dies
    // or collects; `skills` tells which list a skill plays.
    ActionListController(const DataFile* lists, const DataFile* nodes, const DataFile* skills);

    // Sets the size of a cell on the current map.
    void InitCurMapInfo(int cellWidth, int cellHeight);
    // Sets the speed of the battle, which is also that of shots.
    void SetMoveSpeed(float factor) { m_speed = factor; }
    // `event` is called when an attack or skill hits: at once if there is no list for it, or on a weak
    // device.
    void SetPlayEndEvent(const engine::Callback<void(const ActionDataPtr&)>& event) { m_playEnd = event; }

    // Preload the pictures of a list, or of all lists of a node and of a skill. `skill` is its `Mark`.
    void preload(int list) const;
    void preload(const INode* node, int skill);

    // Plays the attack list of the node's kind, or `list` unless that is 0.
    void PlayNodeAction(INode* node, const ActionDataPtr& data, int list = 0);
    // Plays the list of a skill, by its `Mark`. Without `data`, no result is reported.
    void PlaySkillAction(INode* node, int skill, const ActionDataPtr& data = nullptr);
    // Plays a list at a point of the map, and calls `result` at the moment of the hit. `order`: the drawing
    // order of its nodes. Does nothing on a weak device.
    void PlayFreeAction(int list, engine::Point at, int order, const engine::Callback<void()>& result = {});
    // Play what is shown when a node dies, is hurt or collects something. The status of the effect is the
    // damage in percent of the node's health, or the collected value. An effect without this status plays its
    // status 0.
    void PlayDeadAction(INode* node) { playOwn(node, Dead, 0); }
    void PlayHurtAction(INode* node, int percent) { playOwn(node, Hurt, percent); }
    void PlayCollectAction(INode* node, int value) { playOwn(node, Collect, value); }

    void OnFrame(float dt);  // called each frame
    // Ends all lists without reporting their results.
    void Clear();
    int running() const { return int(m_tracks.size()); }  // number of tracks

private:
    // A track's steps. Above 0: a node to show; below 0: a pause in milliseconds; below `-LongestWait`: an
    // effect of the whole map.
    using Steps = std::vector<int>;
    static constexpr int ResultStep = 0;  // a step at which the attack hits
    static constexpr int LongestWait = 9999;
    enum Occasion { Act, Hurt, Dead, Collect };
    using Lists = std::array<int, Collect + 1>;  // an action list for each `Occasion`

    struct Track {
        const Steps* steps = nullptr;
        engine::Weak<INode> owner;      // the node that acts; null for `PlayFreeAction`
        ActionData data;                // a copy for this track
        ActionDataPtr result;           // reported when the track hits; null: nothing to report
        engine::Callback<void()> call;  // called when the track hits
        int order = 0;                  // drawing order

        size_t at = 0;              // index of the current step
        float wait = 0;             // seconds that are left of a pause
        engine::Weak<INode> shown;  // the node that the current step shows
        bool hasPath = false;       // whether `from` and `to` are set
        engine::Point from, to;     // the path of nodes that fly or walk
    };
    using TrackRef = std::shared_ptr<Track>;

    const Lists* listsOf(int node, int variant);         // the action lists of a figure; null: none
    const std::vector<Steps>* tracksOf(int list) const;  // null if the list is unknown or empty
    void playOwn(INode* node, Occasion occasion, int level);
    void start(Track track);
    // Runs the steps until one of them takes time.
    void run(const TrackRef& track);
    void next(const TrackRef& track);
    // Shows a node as the current step. False if it can't be shown; then the step is skipped.
    bool show(const TrackRef& track, int node);
    void place(const TrackRef& track, NormalMap& map, INode* node, int layer);
    void launch(const TrackRef& track, NormalMap& map, INode* node, int layer);
    void findWay(Track& track);
    void send(const Track& track, INode* node, engine::Point from);
    NodeEvent endOf(const TrackRef& track);
    bool OnActionEnd(const TrackRef& track, INode* node);
    // Reports a result, unless it is null or was already reported.
    void deliver(const ActionDataPtr& data);

    std::map<int, std::vector<Steps>> m_lists;
    std::map<int, Lists> m_nodes;         // action lists of figures, by node and variant
    std::map<int, const Lists*> m_found;  // what `listsOf` has found, by node and variant
    std::map<int, int> m_skills;          // ids of action lists, by the skill's `Mark`
    engine::Callback<void(const ActionDataPtr&)> m_playEnd;
    std::vector<TrackRef> m_tracks;  // the tracks that are playing
    float m_speed = 1;
    float m_halfCellWidth = 0, m_halfCellHeight = 0;
};

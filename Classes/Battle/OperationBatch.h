// What the player does in a battle, on its way to the server, which plays the battle again from it. Frames go
// along as they pass, each with a number that only comes out right if both have computed the same.
#pragma once

#include <map>
#include <vector>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Net/NetCenter/BattleMessages.h"

class OperationBatch {
public:
    // Sends at the latest after so many frames.
    explicit OperationBatch(int frames) : m_framesAtOnce(frames) { clear(); }

    // Outside of this mode nothing is recorded, and no number drawn.
    void setMode(uint16_t mode) { m_mode = mode; }
    bool synchronised() const { return m_mode == MSG_RESP_BATTLE_OPERATION::Synchronised; }

    void clear();
    void add(uint8_t kind, uint16_t value, battle::Point at);
    // Monsters that the client has brought by itself. Their units call touch().
    void addWave(uint8_t kind, uint16_t frame) { record({.value = frame, .kind = kind}); }
    // The next frame tells the server that something has happened before it.
    void touch() { m_touched = synchronised(); }
    void nextFrame();
    // Whether a number is due; it is drawn from the battle's own generator.
    bool wantsCheck() const { return synchronised() && m_batch.frameCount; }
    void check(uint16_t drawn) { m_batch.checkSum = uint16_t(m_batch.checkSum + drawn); }
    // When it is due, or with `force` as soon as there is anything to say.
    void send(bool force = false);

private:
    void record(const ClientOperation& operation);

    int m_framesAtOnce;
    uint16_t m_mode = 0;
    bool m_touched = false;  // since the last frame
    MSG_REQUEST_CLIENT_OPERATION m_batch;
};

// The batches of one battle, as whoever plays it again reads them.
class RecordedOperations {
public:
    void add(const MSG_REQUEST_CLIENT_OPERATION& batch);
    // What was done before that frame, counted from the first batch.
    std::vector<ClientOperation> before(int frame) const;

private:
    int m_frames = 0;
    std::multimap<int, ClientOperation> m_operations;
};

// Sends the player's operations in a battle to the server, which replays the battle from them. Each batch
// also contains the number of its frames, and a sum of random numbers, which shows whether game and server
// have computed the same battle.
#pragma once

#include <map>
#include <vector>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Net/NetCenter/BattleMessages.h"

class OperationBatch {
public:
    // A batch is sent after `frames` frames at the latest.
    explicit OperationBatch(int frames) : m_framesAtOnce(frames) { clear(); }

    // Operations are recorded, and check numbers drawn, only in the mode `Synchronised`.
    void setMode(uint16_t mode) { m_mode = mode; }
    bool synchronised() const { return m_mode == MSG_RESP_BATTLE_OPERATION::Synchronised; }

    void clear();  // forgets operations that aren't sent yet
    // `kind` is a ClientOperation::Kind, in the arena the number of the hero's square. `value` is the
    // soldier's kind, the hero's id, the skill of a spell, or the slot of a spell that was dragged.
    void add(uint8_t kind, uint16_t value, battle::Point at);
    // Records a wave of monsters that the client has added. For each of them, call markFrame().
    void addWave(uint8_t kind, uint16_t frame) { record({.value = frame, .kind = kind}); }
    // Marks the next frame, since a monster was added or the player did something before it.
    void markFrame() { m_frameMarked = synchronised(); }
    void nextFrame();  // call it once in every frame
    // Whether a check number is due: a random number of the battle, which the caller passes to `check`.
    bool wantsCheck() const { return synchronised() && m_batch.frameCount; }
    void check(uint16_t drawn) { m_batch.checkSum = uint16_t(m_batch.checkSum + drawn); }
    // Sends the batch once it is full, or with `force` if it isn't empty.
    void send(bool force = false);

private:
    void record(const ClientOperation& operation);

    int m_framesAtOnce;
    uint16_t m_mode = 0;
    bool m_frameMarked = false;  // whether `markFrame` was called since the last frame
    MSG_REQUEST_CLIENT_OPERATION m_batch;
};

// The operations of one battle, read from its batches to replay it.
class RecordedOperations {
public:
    void add(const MSG_REQUEST_CLIENT_OPERATION& batch);
    // The operations between the last frame and this one. Frames count from the first batch.
    std::vector<ClientOperation> before(int frame) const;

private:
    int m_frames = 0;                                  // number of frames in all batches so far
    std::multimap<int, ClientOperation> m_operations;  // by frame, in the order in which they were sent
};

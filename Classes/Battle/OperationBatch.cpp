#include "Classes/Battle/OperationBatch.h"

#include <algorithm>

using battle::whole;

void OperationBatch::clear() {
    m_batch = {};
    m_touched = false;
}

void OperationBatch::add(uint8_t kind, uint16_t value, battle::Point at) {
    touch();
    record({.value = value, .x = uint16_t(whole(at.x)), .y = uint16_t(whole(at.y)), .kind = kind});
}

void OperationBatch::record(const ClientOperation& operation) {
    if (!synchronised()) return;
    m_batch.operations[m_batch.count++] = operation;
    send();
}

void OperationBatch::nextFrame() {
    if (!synchronised()) return;
    if (std::exchange(m_touched, false)) {
        m_batch.frames[m_batch.frameCount / 32] |= 1u << m_batch.frameCount % 32;
        if (m_batch.count) m_batch.operations[m_batch.count - 1].kind |= ClientOperation::LastOfFrame;
    }
    ++m_batch.frameCount;
}

void OperationBatch::send(bool force) {
    if (!synchronised()) return;
    const bool full = m_batch.count == std::size(m_batch.operations) || m_batch.frameCount >= m_framesAtOnce;
    if (!full && !(force && (m_batch.count || m_batch.frameCount))) return;
    m_batch.head.length = uint16_t(offsetof(MSG_REQUEST_CLIENT_OPERATION, operations) +
                                   m_batch.count * sizeof(ClientOperation));
    m_batch.sequence = nextSequence();
    ::send(m_batch);
    clear();
}

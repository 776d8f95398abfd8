#include "Classes/Platform/Stage.h"

#include "Classes/Platform/base/NotBuilt.h"

Stage* Stage::Instance() {
    static Stage stage;
    return &stage;
}

void Stage::SetListenNet(bool) { NOT_BUILT("Stage::SetListenNet"); }
void Stage::SetConnected(bool) { ReSetBattleFrameCount(); }
void Stage::StartReconnectCountdown(uint8_t) { NOT_BUILT("Stage::StartReconnectCountdown"); }
void Stage::LoadGame() { NOT_BUILT("Stage::LoadGame"); }
void Stage::UpdateGame() { NOT_BUILT("Stage::UpdateGame"); }
void Stage::SetSpeedUp(int factor) { m_speedUp = factor; }
void Stage::ResetAITime() {}
void Stage::SetRequestActive() {}
void Stage::SetServerTime(uint32_t, uint32_t) { NOT_BUILT("Stage::SetServerTime"); }
void Stage::PlayInterludeFrame(bool) {}

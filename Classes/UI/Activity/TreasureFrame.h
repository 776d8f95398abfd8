// A chest with prizes that are drawn for sparks, one or ten at a time. Now and then a draw is free.
#pragma once

#include "Classes/UI/Activity/ActivityGameFrame.h"

class TreasureFrame : public ActivityGame<MSG_RESP_AC_TAG_TREASURE_INFO> {
public:
    TreasureFrame();
    static TreasureFrame* Instance() { return single<TreasureFrame>(); }

    void Server_RespAcTreasureBegin(const MSG_RESP_AC_TREASURE_BEGIN& message);

protected:
    void _initUI() override;
    void _setText() override;
    bool mayOpen() const override { return !isOver(); }
    void begin() override;
    void refresh() override;
    void tick() override;

private:
    bool isFree() const;   // whether the next single draw is free
    void draw(int count);  // 1 or `TenAtOnce`: asks for the price, unless the draw is free
};

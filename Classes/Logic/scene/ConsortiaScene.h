// The guild's hill. Its houses are tapped, emptied and moved as at home.
#pragma once

#include "Classes/Logic/scene/SelfScene.h"

class ConsortiaScene : public SelfScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    void MapTouched(int area, int x, int y, INode* node) override;
    // On the post where the nights begin.
    void markPost(uint32_t word);

protected:
    PlayerBase& owner() const override;

private:
    INode* post() const;
    void keepClear(INode& sign);
};

// The front door of the screens of the war for territory.
#pragma once

class FormBase;

// What the last war has brought goes into the bag. Should that be full, the caller comes back afterwards.
void takeTerritoryReward(FormBase* caller);

// What the player is busy with: the window that lies in front, or null.
#pragma once

class BaseFrame;

const BaseFrame* frontWindow();

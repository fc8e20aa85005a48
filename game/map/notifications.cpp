#include "game/map/notifications.h"

void MapNotifications::NotificationSchedule() {}

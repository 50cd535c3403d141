package app.kivo;

import android.Manifest;
import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.PendingIntent;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.content.pm.ServiceInfo;
import android.os.Build;

import com.facebook.react.HeadlessJsTaskService;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.jstasks.HeadlessJsTaskConfig;

/**
 * Lets a call go on while other apps are in front: the phone leaves it its microphone, its camera and, by the task
 * that runs as long as the call, the timers of the app's logic.
 */
public class CallService extends HeadlessJsTaskService {
  private static final String CHANNEL = "call";
  private static final int NOTIFICATION = 7117;

  private boolean isRunning = false;

  @Override
  public int onStartCommand(Intent intent, int flags, int startId) {
    try {
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.R) {
        startForeground(NOTIFICATION, notification(), usedTypes());
      } else {
        startForeground(NOTIFICATION, notification());
      }
      super.onStartCommand(intent, flags, startId);
      isRunning = true;
    } catch (RuntimeException refused) {
      // One that runs stays as it is. Without one the call goes on for as long as the app is in front.
      if (!isRunning) stopSelf();
    }
    return START_NOT_STICKY;
  }

  @Override
  protected HeadlessJsTaskConfig getTaskConfig(Intent intent) {
    return new HeadlessJsTaskConfig("KivoCall", Arguments.createMap(), 0, true);
  }

  /** The phone refuses a type whose permission the user hasn't given. */
  private int usedTypes() {
    boolean hasCamera = checkSelfPermission(Manifest.permission.CAMERA) == PackageManager.PERMISSION_GRANTED;
    return ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE
        | (hasCamera ? ServiceInfo.FOREGROUND_SERVICE_TYPE_CAMERA : 0);
  }

  private Notification notification() {
    Intent app = getPackageManager().getLaunchIntentForPackage(getPackageName());
    return builder()
        .setSmallIcon(android.R.drawable.stat_sys_phone_call)
        .setContentTitle("Call in progress")
        .setContentText("Tap to go back to it.")
        .setContentIntent(PendingIntent.getActivity(this, 0, app, PendingIntent.FLAG_IMMUTABLE))
        .setCategory(Notification.CATEGORY_CALL)
        .setOngoing(true)
        .build();
  }

  @SuppressWarnings("deprecation")
  private Notification.Builder builder() {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.O) return new Notification.Builder(this);
    NotificationChannel channel = new NotificationChannel(CHANNEL, "Calls", NotificationManager.IMPORTANCE_LOW);
    getSystemService(NotificationManager.class).createNotificationChannel(channel);
    return new Notification.Builder(this, CHANNEL);
  }
}
